import { AppRegistry } from 'react-native';
import { BundleSwitchRoot } from './BundleSwitchRoot';

AppRegistry.registerComponent('field-service', () => BundleSwitchRoot);
