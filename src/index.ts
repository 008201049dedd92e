import { AppRegistry } from 'react-native';
import { restoreTexts } from '~/i18n';
import { startSession } from '~/platform';
import { BundleSwitchRoot } from './BundleSwitchRoot';

// Called for each run of a bundle. What the start-up bundle still waits for is no longer answered when the app follows it on
// the same page.
AppRegistry.registerComponent('field-service', () => {
  startSession();
  restoreTexts();
  return BundleSwitchRoot;
});
