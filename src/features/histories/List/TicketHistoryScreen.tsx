/*
 * Lists the requests about one asset and opens the pressed one. HistoryList reads the entries
 * through toTicketHistory and draws each as a PastTicketCard. A press runs `open`, which first
 * puts the assets of the entry into the store, then copies its pictures to the cache and last
 * hands everything to openTicket. Presses on different cards compete, and only the latest gets as
 * far as openTicket.
 */
import { useSelector } from 'react-redux';
import { latestOnly } from '~/core/async';
import { generateKey, getTranslationByDescription } from '~/core/labels';
import { logFailure } from '~/core/log';
import { type RootState, store } from '~/core/store';
import { useTranslation } from '~/i18n';
import { TicketCard } from '~/kit';
import { getFlattenExtensionFields } from '~/models/assets/extensionFieldValues';
import { copyToCache } from '~/models/attachments/attachmentRecords';
import { openTicket } from '~/models/tickets/openTicket';
import { selectPriority } from '~/models/types/priority';
import { type AppNavigation, useNavigation } from '~/routing/useNavigation';
import { useRouteParams } from '~/routing/useRouteParams';
import { EAssetType, ERoute, IntegrationName } from '~/schema';
import { type TicketHistoryEntry, toTicketHistory } from '../answers';
import { HistoryList } from './HistoryList';

/** All requests about an asset, also those of others. */
export function TicketHistoryScreen() {
  const { t } = useTranslation('commons');
  const navigation = useNavigation();
  const { objectId } = useRouteParams(ERoute.TICKET_HISTORY);
  // The asset is looked for in both `assetFields`. A search adds a second condition over four
  // fields: those two, the title and the id of the request.
  return (
    <HistoryList
      integration={IntegrationName.READ_TICKETS_MOBILE}
      assetFields={['AssetId', 'AssetLocationId']}
      assetId={objectId}
      searchFields={['Title', 'TicketId']}
      sort="TicketId"
      toEntries={toTicketHistory}
      getId={({ Ticket }) => Ticket.TicketId}
      sorts={[
        { label: t('title'), value: 'Title' },
        { label: t('priority'), value: 'Priority' },
        { label: t('type'), value: 'TicketType' },
      ]}
      renderEntry={entry => <PastTicketCard entry={entry} onPress={() => open(navigation, entry)} />}
    />
  );
}

/**
 * It stands outside the component, so all cards share it and a press on one outdates what a press
 * on another began.
 */
const startOpening = latestOnly();

/** Opens a request with all that came with it, since the device may not have it. */
async function open(navigation: AppNavigation, entry: TicketHistoryEntry) {
  // Taken before the pictures are awaited. Taken afterwards, a slow earlier press would count as
  // the latest.
  const isLatest = startOpening();
  const { Ticket, Status, Assets = [], AssetTexts = [], Attachments = [] } = entry;
  // This happens before the wait, so the assets are stored even if a later press wins. An asset
  // without a text of the same id is inserted with `AssetTexts` undefined.
  for (const Asset of Assets)
    store.dispatch.assets.insertAsset({
      Asset,
      AssetTexts: AssetTexts.find(({ AssetId }) => AssetId === Asset.AssetId),
    });
  // One failed copy rejects them all: if the second of three pictures fails, the request opens
  // with no pictures, not with two. Without the catch it wouldn't open at all.
  const pictures = await Promise.all(Attachments.map(picture => copyToCache(picture, true))).catch(
    failure => {
      logFailure('Cannot show the pictures of a past request: ', failure);
      return [];
    },
  );
  // The pictures may take longer than those of the request that was pressed next.
  if (!isLatest()) return;
  await openTicket(navigation, { ticket: Ticket, status: Status, pictures }, { move: ERoute.TICKET_HISTORY });
}

/**
 * The title of an asset comes from the text with its id, or else from the asset itself. Its
 * description is the first of serial number, external id and asset id that isn't empty.
 */
function PastTicketCard({ entry, onPress }: { entry: TicketHistoryEntry; onPress: () => void }) {
  const { Ticket, StatusCategoryType, Assets = [], AssetTexts = [] } = entry;
  const priority = useSelector((state: RootState) => selectPriority(state, Ticket.Priority));
  // Follows the store, so the mark moves to another card as soon as another request is selected.
  const isOpen = useSelector(({ ticket }: RootState) => ticket.selectedId === Ticket.TicketId);
  return (
    <TicketCard
      ticketId={generateKey(Ticket.ExternalId || Ticket.TicketId)}
      ticketType={Ticket.TicketType}
      title={Ticket.Title}
      priority={{ label: getTranslationByDescription(priority.Descriptions), color: priority.Color }}
      status={{
        label: getTranslationByDescription(StatusCategoryType?.Descriptions),
        color: StatusCategoryType?.Color,
      }}
      extensionFields={getFlattenExtensionFields(Ticket).map(String)}
      meta={Assets.map(({ AssetId, Title = '', SerialNumber, ExternalId, Type }) => ({
        icon: Type === EAssetType.LOCATION ? 'cog' : 'qrcode',
        title: AssetTexts.find(text => text.AssetId === AssetId)?.Title || Title,
        description: SerialNumber || ExternalId || AssetId || '',
      }))}
      focused={isOpen}
      onPress={onPress}
    />
  );
}
