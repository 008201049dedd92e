import { Api, editRecord } from '~/core/api';
import { createCachedSelector, emptyRecord } from '~/core/cachedSelector';
import { orReport, report } from '~/core/report';
import { createModel, type RootState } from '~/core/store';
import { NotificationMessageStatuses, type RecordOf } from '~/schema';

type Message = RecordOf<'NotificationMessage'>;
type Messages = Record<string, Message>;

interface State {
  data: Messages;
  /** The opened message. */
  selectedId: string;
}

const initialState: State = { data: {}, selectedId: '' };

/** Messages from the office. The technician confirms having read them. */
export const notificationMessages = createModel({
  state: initialState,

  reducers: {
    setNotificationMessages: (state, data: Messages) => ({ ...state, data }),
    addNotificationMessages: (state, messages: Messages) => ({
      ...state,
      data: { ...state.data, ...messages },
    }),
    setSelected: (state, selectedId: string) => ({ ...state, selectedId }),
  },

  effects: dispatch => ({
    async getNotificationMessages(): Promise<void> {
      const found = await Api.get('NotificationMessage');
      if (found) dispatch.notificationMessages.setNotificationMessages(Object.fromEntries(found));
    },

    async confirmMessage(message: Message): Promise<void> {
      if (message.IsConfirmed) return;
      const { NotificationMessageId: id = '' } = message;
      const { CONFIRMED } = NotificationMessageStatuses;
      const confirmation = { Status: CONFIRMED, ConfirmedOn: Date.now(), IsConfirmed: true };
      const confirmed = await orReport(editRecord('NotificationMessage', id, confirmation, message));
      dispatch.notificationMessages.addNotificationMessages({ [id]: confirmed });
      report('info', 'notifications:notificationMessages.confirmed');
      void Api.uploadBosToCloud(['NotificationMessage'], true);
    },
  }),
});

/** All messages, newest first. */
export const selectMessages = createCachedSelector(
  state => [state.notificationMessages.data],
  messages => Object.values(messages).sort((one, other) => (other.SentOn ?? 0) - (one.SentOn ?? 0)),
);

export const selectPendingMessages = createCachedSelector(
  state => [selectMessages(state)],
  messages => messages.filter(({ Status }) => Status === NotificationMessageStatuses.PENDING),
);

/** The message with this id, or the opened one. */
export const selectMessage = ({ notificationMessages }: RootState, id = ''): Message => {
  const { data, selectedId } = notificationMessages;
  return data[id] ?? data[selectedId] ?? emptyRecord;
};
