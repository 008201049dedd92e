/*
 * Shows a checkbox that marks one entry of the order's asset list as confirmed or not. The mark is
 * read from the store, so a tap alone doesn't change it: the handler dispatches a work order
 * update, and the checkbox follows when the confirmed entries in the store change.
 */
import { useState } from 'react';
import { useSelector } from 'react-redux';
import { Card } from '~/components';
import { FormInputs } from '~/components/form';
import { report } from '~/core/report';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectAssetListItemByAssetListId } from '~/models/assets/assetSelectors';
import { selectConfirmedEntries } from '~/models/assets/listEntries';
import type { AssetView } from '../rules/places';

const { Checkbox } = FormInputs;

/** Confirms that the asset in the order's list is the one on site. */
export function ConfirmationCard({ assetListItemId, isLocked }: AssetView) {
  const { t } = useTranslation('screens');
  const entry = useSelector((state: RootState) => selectAssetListItemByAssetListId(state, assetListItemId));
  const isConfirmed = useSelector((state: RootState) => selectConfirmedEntries(state).has(assetListItemId));
  const [isBusy, setBusy] = useState(false);

  async function confirm(IsConfirmed: boolean) {
    setBusy(true);
    try {
      // The whole entry is sent, and IsConfirmed comes after the spread so that the new mark wins
      // over one the entry already holds.
      await store.dispatch.workOrderUpdate.insertWorkOrderUpdate({
        key: 'AssetList',
        identifier: 'AssetListId',
        value: [{ ...entry, IsConfirmed }],
      });
      // Reached only when the awaited update succeeded; a rejection jumps to the catch, and the
      // checkbox is released either way.
      report('info', IsConfirmed ? 'notifications:asset.confirmed' : 'notifications:asset.unconfirmed');
    } catch {
      // The user has been told, and the mark stays as it was.
    } finally {
      setBusy(false);
    }
  }
  return (
    <Card>
      <Checkbox
        label={t('Assets.confirm')}
        textType="body1"
        value={isConfirmed}
        disabled={isLocked || isBusy}
        onChange={confirm}
      />
    </Card>
  );
}
