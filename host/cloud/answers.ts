/*
 * Puts the handlers of integration calls into one table keyed by integration name, some defined
 * here and others imported from the order, backlog and history modules. A handler gets the payload
 * and the caller, and returns data or throws a `Refusal`. The two feature tables are spread last,
 * so an entry of theirs would replace one of the same name.
 */
import { type IntegrationName, Pool } from '~/schema';
import { type Answer, type Answers, Refusal } from './answer';
import { backlogAnswers } from './backlog';
import { historyAnswers } from './histories';
import { reassign, takePoolOrder, writeOrder } from './orders';

/** Integrations that the login calls before there is a session. */
export const openToAll: readonly string[] = [
  'login-user',
  'read-user-mobile',
  'read-global-setting-mobile',
] satisfies IntegrationName[];

/**
 * Gives out only the user's settings, since it also runs without a session. An unknown user gets
 * undefined, not a refusal.
 */
const readUser: Answer<{ key: string }> = ({ key }, { records }) => {
  const settings = records.get(Pool.User, key)?.Settings;
  return settings && { Settings: settings, authType: settings.AuthType };
};

const readTranslations: Answer<{ locales: string[] }> = ({ locales }, { records }) =>
  records.list(Pool.LocaleOverwrites).filter(({ Language }) => locales.includes(String(Language)));

/** Longer files are sent in pieces of so many letters. */
const PIECE = 2 ** 13;

const fetchDocument: Answer<{ id: string }> = ({ id }, { blob }) => {
  const containers = [Pool.WorkOrderAttachment, Pool.TicketAttachment, Pool.AssetAttachment];
  const document = containers.map(container => blob(container, id)).find(Boolean);
  if (!document) throw new Refusal(404, 'There is no such document.');
  // 20,000 letters travel as pieces of 8192, 8192 and 3616. Content of exactly 8192 letters is
  // already sent as a list, with one piece.
  const content = document.base64Data;
  if (content.length < PIECE) return { base64: content };
  return { base64Chunked: content.match(new RegExp(`.{1,${PIECE}}`, 'g')) };
};

/** Answers that every cloud gives. Each feature adds its own here. */
export const answers: Answers = {
  'read-user-mobile': readUser,
  'read-translations-mobile': readTranslations,
  'fetch-document': fetchDocument,
  'initialize-pool-order-transactional-data': takePoolOrder,
  'reassign-work-order': reassign,
  'write-work-orders-mobile': writeOrder,
  ...backlogAnswers,
  ...historyAnswers,
};
