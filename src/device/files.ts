import { getPlatform } from './launch';

/** Where the app keeps files that it can fetch or make again, by the rules of the platform. */
export const getCacheDirectory = () => (getPlatform() === 'windows' ? 'C:\\cache' : '/cache');
