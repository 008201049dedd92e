import { selectOrder } from '~/models/orders/orders';
import { isOn } from '~/models/settings/workOrderSettings';
import { detailsCards } from '../orders/rules/places';
import { ImageEditorScreen } from './ImageEditorScreen';
import { ImageListScreen } from './ImageListScreen';
import { OrderImagesCard } from './OrderImagesCard';

declare module '~/routing/RouteParams' {
  interface RouteParams {
    /** Staged pictures belong to a form, and are only stored together with it. */
    IMAGE_LIST: { objectId: string; objectType: 'WorkOrder' | 'Ticket'; isStaged?: boolean };
    IMAGE_EDITOR: { pictureKey: string; isStaged?: boolean };
  }
}

/** The screens of this feature, by their routes. */
export const pictureScreens = { IMAGE_LIST: ImageListScreen, IMAGE_EDITOR: ImageEditorScreen };

detailsCards.register({
  ImagesCard: {
    isShown: state => isOn(state, 'Image.IsVisible') && Boolean(selectOrder(state).OrderId),
    Card: OrderImagesCard,
  },
});
