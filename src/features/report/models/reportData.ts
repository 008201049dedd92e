/*
 * Gathers everything the report of the selected order prints into one object of plain values,
 * reading only the store's state and the optional names. The moment at which the signature was
 * opened gives the day, and a filter made from it decides which comments, readings, tasks and
 * times belong to a daily report; parts get the day itself. The private helpers each turn one kind
 * of record into its printed form. Numbers, dates and code texts follow the report's language,
 * which can differ from the app's, so a new text has to ask getReportLanguage too.
 */
import { dateTime } from '~/core/dateTime';
import { isDistance } from '~/core/helpers/times';
import { generateKey } from '~/core/labels';
import type { RootState } from '~/core/store';
import { getGlobalT, type TextKey, writeNumber } from '~/i18n';
import { selectAssetById } from '~/models/assets/assets';
import { selectWosaComments } from '~/models/orders/comments';
import { selectFollowUpTasks } from '~/models/orders/followUpTask';
import { selectOrder } from '~/models/orders/orders';
import { selectAddress } from '~/models/people/address';
import { selectContact } from '~/models/people/contacts';
import { getBusinessesPartnerName, selectPartner } from '~/models/people/partners';
import { getInitials, getUserName } from '~/models/people/users';
import { selectReadings } from '~/models/readings/measuringDocuments';
import { getCodeTranslation } from '~/models/tickets/ticketSettings';
import { ActivityTypes, ECommentType, EReport, type RecordOf, TimeConfirmationStatus } from '~/schema';
import { selectConfirmations } from '../../products/models/orderParts';
import { findById, withoutZeros } from '../../products/rules/ids';
import { sumByProduct } from '../../products/rules/ledger';
import { getUnit } from '../../products/rules/rows';
import { selectTimeConfirmation } from '../../times/models/timeConfirmations';
import { getMinutes, hasStartAndEnd } from '../../times/rules/amounts';
import type { Person, ReportData, ReportedProduct, ReportedReading, ReportedTime } from '../rules/reportData';
import { getReportLanguage, type Names } from './reportLanguage';

type Partner = RecordOf<'BusinessPartner'>;

/**
 * Collects what the report of the selected order shows. A daily report contains only the work of the day on which it was
 * opened. Without `names` assets and parts have those in the app's language.
 */
export function getReportData(state: RootState, reportType: EReport, names?: Names): ReportData {
  const { app, signature } = state;
  const order = selectOrder(state);
  // The opening counts, not the moment at which the file is made: a daily report opened at 23:50
  // and finished at 00:10 still covers the first day.
  const day = dateTime(signature.openedAt);
  // Reports other than the daily one accept any time. In a daily report a record without a time
  // passes as well, so missing data shows up rather than vanishing: opened on 5 March, it drops 4
  // March 23:59 but keeps undefined.
  const isReported = (time?: number) =>
    reportType !== EReport.DAILY || !time || dateTime(time).isSame(day, 'day');
  // Comments, readings and follow-up tasks are judged by the time stamp in their ChangeControl.
  // One that has no stamp stays in the daily report.
  const isRecent = ({ ChangeControl }: { ChangeControl?: { TimeStamp?: number } }) =>
    isReported(ChangeControl?.TimeStamp);

  const customer = selectPartner(state, order.BusinessPartnerId);
  // getFullName takes its argument apart, which would throw on undefined. From the empty object it
  // makes an empty name.
  const contact = selectContact(state, order.BusinessPartnerContactId) ?? {};
  const asset = selectAssetById(state, order.AssetId);
  const location = selectAssetById(state, order.AssetLocationId);
  // The order of keys matters in contactDetails: toPerson sets the full name of the contact, and
  // signature.contact replaces it only because it follows the spread. The names use || rather than
  // ??, so that an empty title also falls through to the next source. Follow-up tasks are numbered
  // after filtering, so if only the third task is from the day, the daily report shows it as 1.
  return {
    orderId: generateKey(order.OrderId),
    externalId: order.ExternalId ?? '',
    date: day.toDateFormat(getReportLanguage(state)),
    technicianDetails: { name: getUserName(app.user) },
    contactDetails: { ...toPerson(state, contact), contact: signature.contact },
    customerDetails: { ...toPerson(state, customer), address: getPostalAddress(state, customer) },
    asset: {
      description: names?.assets.get(order.AssetId) || asset.AssetTexts?.Title || asset.Title || '',
      assetId: asset.AssetId ?? '',
    },
    assetLocation: {
      description:
        names?.assets.get(order.AssetLocationId) || location.AssetTexts?.Title || location.Title || '',
      assetId: location.AssetId ?? '',
    },
    comments: selectWosaComments(state)
      .filter(({ CommentType, Text }) => CommentType !== ECommentType.INTERNAL && Text)
      .filter(isRecent)
      .map(({ Text = '' }) => Text),
    productConfirmations: getProducts(state, names, reportType === EReport.DAILY ? day.valueOf() : undefined),
    timeConfirmations: getTimes(state, isReported),
    measuringDefinitions: Object.values(selectReadings(state))
      .filter(({ ObjectId }) => ObjectId === order.OrderId)
      .filter(isRecent)
      .map(reading => toReportedReading(state, reading)),
    followUpTasks: selectFollowUpTasks(state)
      .filter(isRecent)
      .map(({ Text = '' }, index) => ({ number: String(index + 1), comment: Text })),
    emailAddresses: { to: app.user.Email ?? '', cc: signature.ccEmails },
  };
}

/**
 * Missing parts are dropped before joining, so a last name alone gets no leading blank, and no
 * names at all give an empty text.
 */
export const getFullName = ({ FirstName, LastName }: { FirstName?: string; LastName?: string }) =>
  [FirstName, LastName].filter(Boolean).join(' ');

/**
 * The first address of type DEFAULT wins. A partner without one gets undefined, even if it has
 * addresses of other types. The default values cover an undefined partner and a missing list, but
 * not null.
 */
export const getMainAddressId = ({ Addresses = [] }: Partner = {}) =>
  Addresses.find(({ AddressType }) => AddressType === 'DEFAULT')?.AddressId;

const getAddress = (state: RootState, partner: Partner) => selectAddress(state, getMainAddressId(partner));

/**
 * Email, phone and city come from the partner's main address, not from the partner's own record.
 * Whatever the address lacks becomes an empty text.
 */
function toPerson(state: RootState, partner: Partner): Person {
  const { Email = '', PhoneNumber = '', City = '' } = getAddress(state, partner);
  return {
    contact: getFullName(partner),
    email: Email,
    name: getBusinessesPartnerName(partner),
    phone: PhoneNumber,
    city: City,
  };
}

/** The lines of an envelope. */
function getPostalAddress(state: RootState, customer: Partner): string {
  const { Street, HouseNumber, Country, PostalCode, City } = getAddress(state, customer);
  // Dropping empty parts at every level keeps separators from standing alone. DE, 12345 and Bonn
  // give "DE-12345 Bonn", without the postal code "DE Bonn". With neither street nor house number
  // the inner join is empty, so the outer one leaves out the whole line.
  const join = (parts: (string | undefined)[], by: string) => parts.filter(Boolean).join(by);
  return join(
    [
      getBusinessesPartnerName(customer),
      join([Street, HouseNumber], ' '),
      join([join([Country, PostalCode], '-'), City], ' '),
    ],
    '\n',
  );
}

/**
 * These become the keys of the table below. Its type demands an entry for each activity type,
 * which is why POSTPROCESSING is listed there with undefined instead of being left out.
 */
const {
  WORK,
  TRAVEL_TO,
  TRAVEL_BACK,
  PAUSED,
  PREPARATION,
  POSTPROCESSING,
  DRIVEN_TO,
  DRIVEN_BACK,
  OVER_NIGHT,
} = ActivityTypes;

/** The names of activities in a report. Follow-up work and what customers add have none. */
const activities: Record<ActivityTypes, TextKey | undefined> & Record<string, TextKey | undefined> = {
  [WORK]: 'screens:TimeCapture.work',
  [TRAVEL_TO]: 'screens:TimeCapture.travel',
  [TRAVEL_BACK]: 'screens:TimeCapture.travel',
  [PAUSED]: 'screens:TimeCapture.paused',
  [PREPARATION]: 'screens:TimeCapture.preparation',
  [POSTPROCESSING]: undefined,
  [DRIVEN_TO]: 'screens:TimeCapture.driven',
  [DRIVEN_BACK]: 'screens:TimeCapture.driven',
  [OVER_NIGHT]: 'screens:TimeCapture.night',
};

/** The parts that were used, without those that went back: on this day, or on all days. */
function getProducts(state: RootState, names?: Names, day?: number): ReportedProduct[] {
  const rows = Object.values(state.products.data).flatMap(ofLocation => Object.values(ofLocation));
  return sumByProduct(selectConfirmations(state), day).map(({ productId, quantity, unit, title }) => {
    // A confirmed part may have no row in the store, so what is read from the row needs a
    // fallback. The description prefers the name in the report's language, then the row's text,
    // then the title of the confirmation. The map of names has keys without leading zeros, so
    // "0042" must be looked up as "42".
    const row = findById(rows, productId, ({ Product }) => Product.ProductId);
    return {
      productNumber: generateKey(productId),
      description: names?.parts.get(withoutZeros(productId)) || row?.ProductText.Text || title,
      quantity: writeNumber(quantity, getReportLanguage(state)),
      // Lines from the office may not name their unit.
      unit: unit || (row ? getUnit(row) : ''),
    };
  });
}

function toReportedReading(state: RootState, reading: RecordOf<'MeasuringDocument'>): ReportedReading {
  const { MeasuringDefinitionId: id = '', CapturedValue = '' } = reading;
  // The definition of a reading may not be loaded. The empty object then leaves description and
  // unit empty, and the value is still printed.
  const { Description = '', MeasuringUnit = '', ...point } = state.measuringDefinitions.byId[id] ?? {};
  const codes = state.catalog[point.CatalogId ?? '']?.CodeGroups;
  const language = getReportLanguage(state);
  // A captured value is either a code from the catalogue or a number. The code is tried first: C2
  // becomes "Laut" in a German report if the catalogue says so. Without a translation the value is
  // written as a number.
  const value =
    getCodeTranslation(codes, point.CodeGroupId, CapturedValue, language) ||
    writeNumber(CapturedValue, language);
  // A reading without a unit would end in a blank, which trim removes.
  return { id, description: Description, limits: '', value: `${value} ${MeasuringUnit}`.trim() };
}

/** The times of people on the order: by day, by person and by task. The office has cancelled some of them. */
function getTimes(state: RootState, isReported: (time?: number) => boolean): ReportedTime[] {
  const lng = getReportLanguage(state);
  const t = getGlobalT();
  // Nothing is sorted here: the rows keep the order in which the nested maps and lists deliver
  // them.
  const rows: ReportedTime[] = [];
  for (const people of selectTimeConfirmation(state, false).values())
    for (const [userId, tasks] of people)
      for (const [taskId, times] of tasks)
        for (const time of times) {
          const { ActivityType = '', StartDate, EndDate, Duration = '', Text = '' } = time;
          // The start alone decides the day. Work from 23:00 to 01:00 belongs to the daily report
          // of the first day and is missing from that of the second.
          if (!isReported(StartDate) || time.ChangeControl?.Status === TimeConfirmationStatus.CANCELED)
            continue;
          const name = activities[ActivityType];
          const minutes = getMinutes(time);
          // Unless hasStartAndEnd accepts the record, both cells stay empty, even if one of the
          // two times is known.
          const clock = (at?: number) => (at && hasStartAndEnd(time) ? dateTime(at).toTimeFormat() : '');
          // The order of the cases for the duration matters. Distances come first, because their
          // Duration counts kilometres. A night is always one day, whatever its Duration says.
          // Only then do minutes count, and if getMinutes finds none, the plain number is printed.
          rows.push({
            taskId: state.tasks.byId[taskId]?.TaskCounter ?? '',
            date: dateTime(StartDate).toDateFormat(lng),
            initials: getInitials(state.users.users[userId] ?? {}),
            comment: Text,
            type: name ? t(name, { lng }) : '',
            startTime: clock(StartDate),
            endTime: clock(EndDate),
            duration: isDistance(ActivityType)
              ? t('commons:km', { km: writeNumber(Duration, lng), lng })
              : ActivityType === OVER_NIGHT
                ? t('commons:day', { day: 1, lng })
                : minutes === undefined
                  ? writeNumber(Duration, lng)
                  : dateTime(minutes).getTotalDuration(lng),
          });
        }
  return rows;
}
