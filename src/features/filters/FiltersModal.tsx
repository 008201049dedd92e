/*
 * Lets the user choose the filters of the list whose type comes with the route. The choice starts
 * from the active filters and stays in local state until `activate` writes it to the store. The
 * sections on offer are read live, because choosing another organisation updates them while the
 * modal is open. Leaving by "Cancel", Escape or a press outside drops whatever wasn't activated.
 */
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { type RootState, store } from '~/core/store';
import { useIsLow } from '~/device/window';
import { Overlay } from '~/headless/overlays/Overlay';
import { useTranslation } from '~/i18n';
import { Button, createStylesheet, FiltersList, Footer, Text, useDimensions, View } from '~/kit';
import { type ActiveFilter, getChosen, selectFilters } from '~/models/orders/list/filters';
import { useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { ERoute, InventorySections } from '~/schema';

const { organizations, storageLocations } = InventorySections;

/** The filters of a list. Changes take effect with "Apply", but "Clear all" takes effect at once. */
export function FiltersModal() {
  const { t } = useTranslation('commons');
  const { goBack } = useNavigation();
  const { isTablet } = useDimensions();
  const isLow = useIsLow();
  const { type } = useRouteParams(ERoute.FILTERS);
  const sections = useSelector(({ filters }: RootState) => filters.filters[type]);
  // Read once and without a subscription, so later changes of the store don't overwrite an
  // unfinished choice.
  const [choice, setChoice] = useState(() => selectFilters(store.getState(), type).filters);
  // Counts values, not sections: one organisation and one storage location give 2, and an empty
  // list adds nothing.
  const total = Object.values(choice).flat().length;

  /** Removes a section from the choice if nothing is chosen in it. */
  function choose(section: string, value: unknown) {
    // The section is taken out first, so an emptied one leaves no key behind. `choice` itself
    // isn't modified.
    const { [section]: _former, ...others } = choice;
    // Values such as false or an empty text count as nothing chosen.
    const isChosen = getChosen({ [section]: value }, section).some(Boolean);
    const next = isChosen ? { ...others, [section]: value } : others;
    const chosen = getChosen(next, organizations);
    // Only the first organisation is compared. A change in another section leaves it equal on both
    // sides and ends here.
    if (chosen[0] === getChosen(choice, organizations)[0]) return setChoice(next);
    // Storage locations belong to an organisation, so another one offers its own.
    store.dispatch.filters.updateInventoryFilters(chosen);
    // `next` already has the new organisation. Going from north with 'Van north' to south leaves
    // south alone, since the empty list replaces the locations of north.
    setChoice({ ...next, [storageLocations]: [] });
  }

  // Sets the local choice and the store together, so that they agree while the modal stays open
  // after "Clear all".
  function activate(value: ActiveFilter['filters']) {
    setChoice(value);
    store.dispatch.filters.setActiveFilters({ key: type, name: 'filters', value });
  }

  function apply() {
    activate(choice);
    goBack();
  }

  // Tablets get a centred card, other devices a sheet that starts 65 below the top. `full` comes
  // last in the list of styles, so in a low window its height limit of 100% wins over the 70% of
  // the card.
  return (
    <Overlay
      label={t('filter')}
      onPressOutside={goBack}
      onEscape={goBack}
      style={[styles.backdrop, isTablet ? styles.around : styles.above]}
    >
      <View style={[styles.panel, isTablet ? styles.card : styles.sheet, isLow && styles.full]}>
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
          onChange={({ sectionKey, value }) => choose(sectionKey, value)}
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

/**
 * `list` can shrink, which keeps the header and the footer in view when there are many filters.
 */
const styles = createStylesheet(({ colors, spacing }) => ({
  backdrop: { backgroundColor: 'rgba(0, 0, 0, 0.2)' },
  above: { paddingTop: 65 },
  around: { alignItems: 'center', justifyContent: 'center' },
  panel: { overflow: 'hidden', backgroundColor: colors.white },
  sheet: { flex: 1, borderTopLeftRadius: 16, borderTopRightRadius: 16 },
  card: { width: '80%', maxHeight: '70%', borderRadius: 8 },
  full: { maxHeight: '100%' },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: spacing.xl,
    paddingVertical: spacing.lg,
  },
  list: { flexShrink: 1 },
}));
