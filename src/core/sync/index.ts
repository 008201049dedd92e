export { ESync, reloadEffects } from './reload';
export { sessionEffects } from './session';
export { checkBundleUpdate, Sync } from './sync';
