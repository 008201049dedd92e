/*
 * Shows how many smart forms there are for an asset, or for the order when no asset is given, and
 * leads to them. The forms come from the store, while the red state comes from the completion
 * check that the card registers with the ValidationProvider above it. The route that is open
 * decides whether the card is focused.
 */
import { useSelector } from 'react-redux';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectSmartForms } from '~/models/smartForms/smartForm';
import { smartFormsValidator } from '~/models/smartForms/smartFormsValidator';
import { useCurrentRoute } from '~/routing/useCurrentRoute';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { Card } from '../Card';
import { getIsRequired, useValidation } from '../checks/ValidationProvider';
import { Column } from '../Stack';
import { Text } from '../Text';

interface Props {
  /** Shows only the forms of this asset. */
  assetId?: string;
  isLocked: boolean;
}

/** The number of smart forms. A press opens the list, or the form if there is only one. */
export function SmartFormCard({ assetId = '', isLocked }: Props) {
  const { t } = useTranslation();
  const { jumpOnStack, navigate } = useNavigation();
  // True while the list is the current route, so the card stays highlighted beside it.
  const isOpen = useCurrentRoute(ERoute.SMARTFROM_LIST);
  const forms = useSelector((state: RootState) => selectSmartForms(state, assetId));
  // The hook runs before the early return below, so the check is registered even when there are no
  // forms and nothing is drawn. The validator isn't told the asset, so cards for different assets
  // share one result.
  const isRequired = getIsRequired(useValidation(smartFormsValidator));
  if (!forms.length) return null;

  // Exists only for a card with at least one form. With one form, others is empty and the form
  // opens directly; with two or more the list opens. An asset id also switches the target from
  // ORDER to ASSETS and the call from jumpOnStack to navigate.
  function open() {
    const [only, ...others] = forms;
    const move = assetId ? ERoute.ASSETS : ERoute.ORDER;
    const show = assetId ? navigate : jumpOnStack;
    if (only && !others.length)
      show(ERoute.SMARTFROM, { move, smartFormDataId: only.SmartFormDataId, isLocked });
    else show(ERoute.SMARTFROM_LIST, { move, assetId, isLocked });
  }
  return (
    <Column>
      <Card
        type="navigation"
        title={t('components:SmartFormCard.title')}
        subtitle={t('components:SmartFormCard.count', { total: forms.length })}
        icon="rule"
        focused={isOpen}
        required={isRequired}
        onPress={open}
      />
      {isRequired && (
        <Text type="caption" color="red500" style={{ marginLeft: 4 }}>
          {t('cards:validation.error.smartForms')}
        </Text>
      )}
    </Column>
  );
}
