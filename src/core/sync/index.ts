export { ESync, syncEffects } from './effects';
export { checkBundleUpdate, Sync } from './sync';
