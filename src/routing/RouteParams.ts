import type { Change } from '~/core/api';
import type { ChosenPicture } from '~/device/pictures/choosePictures';
import type { Picture, PictureSettings } from '~/device/pictures/preparePicture';
import type { AssetRow } from '~/models/assets/assetRows';
import type { TicketForm } from '~/models/tickets/ticketFields';
import type { CreationType } from '~/models/tickets/ticketSettings';
import type { SplitParams } from '~/navigation/split/placePanes';
import type { ERoute, FILTER_TYPES, SMARTFORM_TYPES } from '~/schema';

/** Parameters that every route takes. */
interface ScreenParams extends SplitParams {
  move?: ERoute | ERoute[];
  /** Its data can only be looked at. */
  isLocked?: boolean;
  /** It was opened from the asset browser, outside of any order. */
  isAssetBrowser?: boolean;
  /**
   * Called when the screen's work is done, where whoever opened it waits for that. It answers whether everything that
   * follows has worked. If not, the screen is still open. The changes are stored together with what follows.
   */
  callback?: (more?: Change[]) => Promise<boolean>;
}

interface TakesPictures {
  /** Receives a photo. The camera stays open until the answer, and for another try if it rejects. */
  onPictureTaken?: (picture: Picture) => unknown;
  settings?: PictureSettings;
}

interface TicketPart {
  type?: 'Item' | 'Action' | 'Task';
  creationType?: CreationType;
  /** The form of the ticket. The lists and their editor change its values, which are stored together. */
  methods?: TicketForm;
}

/**
 * Further parameters, by route. This list holds the routes that the shell or several features open. A feature adds those
 * that only it opens, in its `routes.ts`:
 *
 *     declare module '~/routing/RouteParams' {
 *       interface RouteParams {
 *         PRODUCT_DETAILS: { productId: string };
 *       }
 *     }
 */
export interface RouteParams {
  /** `assetListItemId` is the asset's entry in the order's list. It is empty outside of that list. */
  ASSETS: { assetId: string; assetListItemId?: string };
  ASSET_PICKER_VIEW: {
    /** Receives the chosen asset and its location, or only a location. */
    onSelection?: (asset: AssetRow | undefined, location: AssetRow | undefined) => void;
    /** What was chosen before. */
    assetValueAsset?: AssetRow;
    assetValueLocation?: AssetRow;
  };
  CAMERA: {
    mode?: 'picture' | 'barcode';
    /** Receives the text of a code. */
    onDataReceived?: (code: string) => void;
  } & TakesPictures;
  FILTERS: { type: FILTER_TYPES };
  /** The text, for an order that isn't the selected one. */
  ORDER_DESCRIPTION: { description?: string };
  /** The technician's own orders, or those that wait for somebody. */
  ORDERS: { isPoolOrder?: boolean };
  /** The choice between the camera and the pictures on the device. Open it with `useNewPictures`. */
  POPOVER: {
    /** Tells the user if the pictures can't be stored, and rejects. The choice then stays open for another try. */
    onImageSelected: (pictures: ChosenPicture[]) => unknown;
    /** Whether several pictures can be chosen at once. */
    multiple?: boolean;
  } & TakesPictures;
  POOL_STACK: { isPoolOrder?: boolean };
  REASSIGN_MODAL: { wosaId: string };
  SMARTFROM: { mode?: SMARTFORM_TYPES; smartFormDataId?: string };
  /** With an id it lists the smart forms of this asset only. */
  SMARTFROM_LIST: { mode?: SMARTFORM_TYPES; assetId?: string };
  TICKET: {
    /** The ticket; for a staged one the key under which it is staged. A new ticket has none. */
    id?: string;
    /** The ticket is staged under `id`, and stored together with what it was raised from. */
    isTicketStaged?: boolean;
    creationType?: CreationType;
    /** What a new ticket starts with. */
    title?: string;
    assetId?: string;
    locationId?: string;
  };
  TICKET_ACTION_LIST: TicketPart;
  TICKET_ITEM_EDIT: TicketPart & {
    /** The entry's place in the list. One behind the last entry adds a new one. */
    index?: number;
  };
  TICKET_ITEM_LIST: TicketPart;
  TICKET_TASK_LIST: TicketPart;
  /** What a status change waits for. The form answers once, before it closes. */
  TIME_CAPTURE_MODAL: {
    /** The running time is stored, together with the timer that goes on from there. */
    resolve?: () => void;
    /** Cancels the status change, as closing the form without an answer does. */
    reject?: () => void;
  };
}

/** All parameters of a route. */
export type ParamsOf<Name extends ERoute> = ScreenParams &
  (Name extends keyof RouteParams ? RouteParams[Name] : unknown);

/** All routes in the form that the navigation library expects: where no parameter is required, there may be none. */
export type ParamList = {
  [Name in ERoute]: Partial<ParamsOf<Name>> extends ParamsOf<Name>
    ? ParamsOf<Name> | undefined
    : ParamsOf<Name>;
};

/** The parameters in a record beside the route's name. They can be left out where none is required. */
export type WithParams<Name extends ERoute> = undefined extends ParamList[Name]
  ? { params?: ParamList[Name] }
  : { params: ParamList[Name] };

/** A route with its parameters, for something else to open. */
export type Destination = { [Name in ERoute]: { name: Name } & WithParams<Name> }[ERoute];
