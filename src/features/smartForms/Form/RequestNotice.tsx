/*
 * Links an answer to the request raised for it. The form's record in the store tells whether the
 * question already has a ticket; if so, the notice opens it, and otherwise it can start a new one.
 * Starting one only navigates to the ticket screen with prefilled values, and nothing is stored
 * here.
 */
import { useSelector } from 'react-redux';
import { useRequestParams } from '~/components/useRequestParams';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { Notification } from '~/kit/overlays/Notification';
import { openTicket } from '~/models/tickets/openTicket';
import { toStagingKey } from '~/models/tickets/staging';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';

interface RequestNoticeProps {
  /** The id of the form's record. */
  formId: string;
  questionId: string;
  title: string;
  /** The answer gives a reason for a request. */
  isOffered: boolean;
  isLocked: boolean;
}

/** Offers to raise a request for an answer, or to open the one that was raised. */
export function RequestNotice({ formId, questionId, title, isOffered, isLocked }: RequestNoticeProps) {
  const { t } = useTranslation('screens:SmartForm');
  const navigation = useNavigation();
  const record = useSelector(({ smartForm }: RootState) => smartForm.data[formId]);
  // The hook has to run on every render, before the early returns, and so also while there is no
  // record and the asset is undefined.
  const place = useRequestParams(record?.AssetId);
  const ticketId = record?.Tickets?.find(({ QuestionId }) => QuestionId === questionId)?.TicketId;
  if (ticketId)
    return (
      <Notification
        type="info"
        title={t('viewTicket')}
        actionLabel={t('open')}
        onActionPress={() => openTicket(navigation, ticketId, { isLocked, fullscreen: true })}
      />
    );
  // Stands after the check for a ticket, so an existing one can still be opened from a locked form
  // or once the answer no longer gives a reason.
  if (!isOffered || isLocked) return null;
  // The staging key is built from the form and the question, which ties the staged ticket to this
  // answer.
  return (
    <Notification
      title={t('createTicket')}
      actionLabel={t('create')}
      onActionPress={() =>
        navigation.navigate(ERoute.TICKET, {
          ...place,
          title,
          id: toStagingKey(formId, questionId),
          isTicketStaged: true,
          fullscreen: true,
          creationType: 'IsFollowOn',
        })
      }
    />
  );
}
