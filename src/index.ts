import { AppRegistry } from 'react-native';
import { OrdersPage } from './app/OrdersPage';

AppRegistry.registerComponent('field-service', () => OrdersPage);
