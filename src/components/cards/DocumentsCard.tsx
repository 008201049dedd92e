import { useSelector } from 'react-redux';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { type DocumentContainer, selectDocuments } from '~/models/attachments/documents';
import { useCloseAbove } from '~/routing/useCloseAbove';
import { useCurrentRoute } from '~/routing/useCurrentRoute';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { Card } from '../Card';

interface DocumentsCardProps {
  container: DocumentContainer;
  /** The order, ticket or asset to which the documents belong. */
  objectId: string;
}

/** The number of documents that the office has added. A press lists them. */
export function DocumentsCard({ container, objectId }: DocumentsCardProps) {
  const { t } = useTranslation('cards:documents');
  const { jumpOnStack, navigate } = useNavigation();
  const isOpen = useCurrentRoute(ERoute.DOCUMENTS);
  const total = useSelector(
    (state: RootState) => Object.keys(selectDocuments(state, { container, objectId })).length,
  );
  // The list takes the place of whatever is open beside an order. It lies above an asset or the form of a ticket.
  const open = container === 'WorkOrderAttachment' ? jumpOnStack : navigate;
  const closeAbove = useCloseAbove();
  function show() {
    if (container !== 'TicketAttachment') return open(ERoute.DOCUMENTS, { container, objectId });
    // On a tablet the form stays beside its documents.
    if (closeAbove()) open(ERoute.DOCUMENTS, { move: ERoute.TICKET, container, objectId });
  }
  return (
    <Card
      type="navigation"
      icon="file-document"
      title={t('title')}
      subtitle={t(total === 1 ? 'documents_singular' : 'documents_plural', { total })}
      focused={isOpen}
      onPress={show}
    />
  );
}
