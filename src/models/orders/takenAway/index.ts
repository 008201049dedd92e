/**
 * What becomes of an order on which the user works if the office takes it away: it gives the order to somebody else or deletes it.
 * The next download would then remove it from the device. So each download first notes the orders in work, and restores them
 * afterwards. The user is told, and can end the work. These are the words for it, here and everywhere else:
 *
 * - **in work**: an order that is open, timed or begun on this device (`../inWork`)
 * - **noted**: its records, copied before a download
 * - **restored**: stored again after it
 * - **taken away**: the order that the office took
 * - **kept**: a record that stays on this device alone. Only a status is sent later, if the order is given back.
 * - **given back**: the order is the user's again
 * - **left**: the user no longer works on it. Then its kept records are removed.
 * - **rejected**: the user turns it down
 * - **accepted**, **refused**, **given up**: the cloud has a record, won't have it, and the device no longer sends it
 *   (`core/api/upload`)
 */
export { leaveOrder, noteWork, renewNote, restoreEarlierWork, restoreWork } from './aroundDownloads';
export { forgetStatuses, keptChangeOf, keptStamp, layOver, toGivenUpChanges } from './keptStatuses';
export { findOwner, isTakenAway, takenAwayChangeOf } from './ordersTakenAway';
