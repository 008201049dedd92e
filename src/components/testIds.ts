type Ids<Path extends string, Name extends string> = { readonly [N in Name]: `${Path}.${N}` };

/** The value of each id is its path, such as "login.form". */
const ids = <const Path extends string, const Name extends string>(path: Path, ...names: Name[]) =>
  Object.fromEntries(names.map(name => [name, `${path}.${name}`])) as Ids<Path, Name>;

/** The ids by which tests find elements, by screen or part. A feature adds its own here. */
export const testIds = {
  synchronize: ids('synchronize', 'screen', 'submit'),
  login: {
    ...ids('login', 'screen', 'form', 'submit', 'reset'),
    fields: ids('login.fields', 'username', 'password'),
  },
  orders: {
    ...ids('orders', 'screen'),
    actions: ids('orders.actions', 'button', 'ticket', 'work'),
  },
  tabs: ids('tabs', 'orders', 'pool', 'calendar', 'map'),
  drawer: ids(
    'drawer',
    'container',
    'orders',
    'inventory',
    'assets',
    'times',
    'messages',
    'logout',
    'teamBacklog',
    'ticketList',
    'meterReading',
    'productManagement',
  ),
  header: ids('header', 'syncButton', 'burgerMenuButton', 'backButton', 'devSettings'),
  errorModal: ids('modal', 'screen', 'close', 'closeX', 'submit'),
  empty: ids('empty', 'orders', 'order', 'title'),
  order: ids(
    'order',
    'orderId',
    'orderTypeId',
    'status',
    'title',
    'tasks',
    'priorityId',
    'partner',
    'address',
    'assetId',
  ),
  inventory: ids('inventory', 'search', 'title', 'listId'),
  calendar: ids('calendar', 'header', 'weak', 'days', 'agendaList', 'dragger'),
  myTimes: ids(
    'myTimes',
    'item',
    'plusButton',
    'comment',
    'declinedComment',
    'saveButton',
    'cancelButton',
    'releaseButton',
    'deleteButton',
  ),
  timeForm: ids('timeForm', 'screen', 'form', 'delete', 'search'),
  root: ids('root', 'loading'),
  product: ids(
    'product',
    'productId',
    'storageBinId',
    'batch',
    'storageLocation',
    'productText',
    'productStock',
    'containerId',
  ),
  common: {
    alert: { rowTitle: 'common.alert.rowTitle', alertIcon: 'alert-icon', container: 'alert-container' },
  },
} as const;

/**
 * The properties that give an element its test id. Test tools on phones find elements by their accessibility label, so the
 * id is that, too. The empty `aria-label` keeps screen readers from reading the id; they read the element's text. An
 * element without a text needs an `aria-label` after these properties.
 */
export const setTestID = (id?: string) =>
  id ? { testID: id, accessibilityLabel: id, 'aria-label': '' } : {};

/** The id of one of several like elements. */
export const mergeTestIDs = ({ index, testId = 'defaultId' }: { index?: unknown; testId?: string }) =>
  typeof index === 'number' ? `${index}~${testId}` : testId;
