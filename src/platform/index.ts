export { ask } from './ask';
export { bridge, ClientBridge, type HostBridge, type HostCall } from './bridge';
export type * from './calls';
export * from './codes';
export * from './managers';
export { answersIn, busyStatuses, isHiddenRefusal, namedRefused, reasonIn } from './refusal';
export * from './requests';
export { duringSession, endSession, fromCloud, isWaiting, perSession, startSession } from './session';
