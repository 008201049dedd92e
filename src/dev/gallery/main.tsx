import './launch';
import { AppRegistry } from 'react-native';
import * as models from '~/app/models';
import { createStore } from '~/core/store';

createStore(models);
// The sections fill the store when they are imported, so it must exist before.
const { Gallery } = await import('./Gallery');
AppRegistry.registerComponent('gallery', () => Gallery);
AppRegistry.runApplication('gallery', { rootTag: document.getElementById('root') });
