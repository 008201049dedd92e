import { useState } from 'react';
import { useSelector } from 'react-redux';
import { showFailure } from '~/core/showFailure';
import { type RootState, store } from '~/core/store';
import { Overlay } from '~/headless/overlays/Overlay';
import { useTranslation } from '~/i18n';
import { Button, createStylesheet, FiltersList, Footer, Text, useDimensions, View } from '~/kit';
import { type ActiveFilter, getChosen, selectFilters } from '~/models/orders/filters';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute, FILTER_TYPES, InventorySections } from '~/schema';

type Choice = ActiveFilter['filters'];

/** The filters of a list. They count once they are applied; "Clear all" counts at once. */
export function FiltersModal() {
  const { t } = useTranslation('commons');
  const { goBack } = useNavigation();
  const { isTablet } = useDimensions();
  const { type } = useRouteParams(ERoute.FILTERS);
  const sections = useSelector(({ filters }: RootState) => filters.filters[type]);
  const [choice, setChoice] = useState(() => selectFilters(store.getState(), type).filters);
  const total = Object.values(choice).flat().length;

  function activate(value: Choice) {
    setChoice(value);
    store.dispatch.filters.setActiveFilters({ key: type, name: 'filters', value });
  }

  function apply() {
    activate(choice);
    if (type === FILTER_TYPES.backlog) {
      const { teamBacklog } = store.dispatch;
      teamBacklog?.reset();
      teamBacklog?.getBacklog('').catch(showFailure);
    }
    goBack();
  }

  return (
    <Overlay
      label={t('filter')}
      onPressOutside={goBack}
      onEscape={goBack}
      style={[styles.backdrop, isTablet ? styles.around : styles.above]}
    >
      <View style={[styles.panel, isTablet ? styles.card : styles.sheet]}>
        <View style={styles.header}>
          <Text typography="h5" role="heading">
            {t('filter')}
          </Text>
          <Button color="info" disabled={!total} onPress={() => activate({})}>
            {t('clear')}
          </Button>
        </View>
        <FiltersList
          sections={sections ?? []}
          numberColumns={isTablet ? 2 : 1}
          selected={choice}
          onChange={({ sectionKey, value }) => setChoice(choose(choice, sectionKey, value))}
          style={styles.list}
        />
        <Footer>
          <Button color="grey600" onPress={goBack}>
            {t('cancel')}
          </Button>
          <Button type="contained" onPress={apply}>
            {total ? t('applyFilters', { total }) : t('applyFilter')}
          </Button>
        </Footer>
      </View>
    </Overlay>
  );
}

const { organizations, storageLocations } = InventorySections;

/** Storage locations belong to an organisation: with another one, others are offered and none is chosen yet. */
function choose(choice: Choice, section: string, value: unknown): Choice {
  const chosen = getChosen({ [section]: value }, section);
  if (section === organizations && chosen[0] !== getChosen(choice, organizations)[0]) {
    store.dispatch.filters.updateInventoryFilters(chosen);
    return { ...choice, [organizations]: value, [storageLocations]: [] };
  }
  const { [section]: _former, ...others } = choice;
  return chosen.some(Boolean) ? { ...others, [section]: value } : others;
}

const styles = createStylesheet(({ colors, spacing }) => ({
  backdrop: { backgroundColor: 'rgba(0, 0, 0, 0.2)' },
  above: { paddingTop: 65 },
  around: { alignItems: 'center', justifyContent: 'center' },
  panel: { overflow: 'hidden', backgroundColor: colors.white },
  sheet: { flex: 1, borderTopLeftRadius: 16, borderTopRightRadius: 16 },
  card: { width: '80%', maxHeight: '70%', borderRadius: 8 },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: spacing.xl,
    paddingVertical: spacing.lg,
  },
  list: { flexShrink: 1 },
}));
