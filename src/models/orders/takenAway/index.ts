export { forgetStatuses, keptChangeOf, keptStamp, layOver } from './keptStatuses';
export { findOwner, isKept, takenChangeOf } from './ordersTakenAway';
export {
  leaveTaken,
  noteWork,
  renewNote,
  restoreEarlierWork,
  restoreWork,
  toGivenUpChanges,
} from './restore';
