import { Api, type ApiQuery, notOf, save, upToDate, whereIn } from '~/core/api';
import { latestOnly } from '~/core/async';
import { createCachedSelector } from '~/core/cachedSelector';
import { generatePath, saveBase64ToFile } from '~/core/helpers/files';
import { orReport, report } from '~/core/report';
import { createModel, type RootState, store } from '~/core/store';
import { UtilsManager } from '~/platform';
import { EDataSource, ImageType, type RecordOf } from '~/schema';
import { selectOrder } from '../orders/orders';
import { selectWosaGroupIds } from '../orders/workOrderSchedulingAssignment';
import {
  type CustomAttachment,
  copyToCache,
  type NewAttachment,
  toEditedRecord,
  toRecord,
} from './attachmentRecords';
import { deleteOldCopies } from './oldCopies';
import { discard, pictureChangeOf, pictureRemovalOf, showPicture, toPictureChanges } from './pictureChanges';

/** Pictures by the id of their owner and by their key. */
type Attachments = Record<string, Record<string, CustomAttachment>>;

/** The result of a load. */
interface Found {
  objectId: string;
  /** The assignments of an order. They have an entry in the store even without a picture, as a sign that they are loaded. */
  assignmentIds?: string[];
  found: CustomAttachment[];
}

interface State {
  /** The pictures of orders, by assignment. */
  data: Attachments;
  /** The pictures of tickets, and of orders that had no assignment yet, by ticket or order. */
  objectData: Attachments;
  /** The staged pictures, by the type of their owner. */
  cacheData: Attachments;
  /** Stored pictures that the open form has deleted or replaced. Their records are removed when the form is saved. */
  removedKeys: string[];
  /** The picture that is open in the editor. */
  selectedId: string;
}

const initialState: State = { data: {}, objectData: {}, cacheData: {}, removedKeys: [], selectedId: '' };

/** Pictures that are taken or chosen on the device. */
export const attachments = createModel({
  state: initialState,

  reducers: {
    /** Adds pictures and removes their earlier versions. So a picture is no longer staged once it is saved. */
    setAttachments: (state, attachments: CustomAttachment[]) => attachments.reduce(put, state),
    /** Replaces the pictures of an order or ticket. The store only has the pictures of one order at a time. */
    replaceAttachments: (state, { objectId, assignmentIds, found }: Found) => {
      const type = assignmentIds ? 'WorkOrder' : 'Ticket';
      const others = Object.values(state.objectData[objectId] ?? {}).filter(held => !canBelongTo(type, held));
      return [...others, ...found].reduce(put, {
        ...state,
        data: assignmentIds ? Object.fromEntries(assignmentIds.map(id => [id, {}])) : state.data,
        objectData: { ...state.objectData, [objectId]: {} },
      });
    },
    dropAttachment: (state, key: string) => ({
      ...drop(state, key),
      selectedId: state.selectedId === key ? '' : state.selectedId,
    }),
    setRemovedKeys: (state, removedKeys: string[]) => ({ ...state, removedKeys }),
    setSelectedId: (state, selectedId: string) => ({ ...state, selectedId }),
  },

  effects: dispatch => ({
    /** Loads the pictures of the selected order and of its ticket. */
    async getAttachments(_: undefined, state): Promise<void> {
      const ids = selectWosaGroupIds(state);
      if (!ids.length) return;
      const objectId = state.orders.selectedId;
      const { selection, selectionArgs } = whereIn('WorkOrderSchedulingAssignmentId', ids);
      const isLatest = startLoad();
      const [found] = await Promise.all([
        readPictures({
          selection: `${selection} OR (ObjectId = ? AND WorkOrderSchedulingAssignmentId = '' AND ${notOf('Ticket')})`,
          selectionArgs: [...selectionArgs, objectId],
        }),
        dispatch.attachments.getObjectAttachment(selectOrder(state).TicketId ?? ''),
      ]);
      if (found && isLatest())
        dispatch.attachments.replaceAttachments({ objectId, assignmentIds: ids, found });
    },

    async getObjectAttachment(objectId: string): Promise<void> {
      if (!objectId) return;
      const selection = `ObjectId = ? AND ${notOf('WorkOrder')}`;
      const found = await readPictures({ selection, selectionArgs: [objectId] });
      if (!found) return;
      // A ticket from a history has brought its pictures with it. No pool holds them, even once it is edited here.
      const ticket = await Api.get('Ticket', objectId);
      const isDownloaded = ticket && ticket.ChangeControl?.Source !== EDataSource.MOBILE;
      if (isDownloaded) return void dispatch.attachments.replaceAttachments({ objectId, found });
      dispatch.attachments.setAttachments(found);
      // The cloud still sends those that the user has deleted since the last sync.
      const deleted = await Api.get('Attachment', {
        selection: "ObjectId = ? AND Deleted = 'X'",
        selectionArgs: [objectId],
        deleted: true,
      });
      for (const key of deleted?.keys() ?? []) dispatch.attachments.dropAttachment(key);
    },

    async addAttachments(images: NewAttachment[], state): Promise<void> {
      if (!images.length) return;
      const staged = images.filter(({ isStaged }) => isStaged);
      const stored = images.filter(({ isStaged }) => !isStaged);
      await orReport(toPictureChanges(stored, state).then(save));
      await Promise.all(staged.map(async image => showPicture(await toRecord(image, state), true)));
      report('info', 'notifications:attachments.added');
    },

    /** Stores the picture that answers a question of a checklist. It replaces an earlier answer. */
    async addChecklistAttachments(
      { image, ...answer }: AnswerOfChecklist & { image?: RawImage },
      state,
    ): Promise<{ documentId: string; iCustomAttachment?: CustomAttachment } | undefined> {
      if (!image) return undefined;
      const picture = await orReport(toAnswerPicture(image, answer, state));
      await orReport(save([pictureChangeOf(picture)]));
      const { DocumentId: documentId = '' } = picture;
      return { documentId, iCustomAttachment: findHeld(store.getState(), documentId) };
    },

    /** Stores the edited picture as a new one, and removes the old one. */
    async editAttachment(attachment: CustomAttachment): Promise<void> {
      const { key, isStaged } = attachment;
      const edited = toEditedRecord(attachment, await orReport(UtilsManager.generateUUID()));
      if (isStaged) {
        await showPicture(edited, true);
        await removeFromForm(key);
      } else await orReport(save([pictureChangeOf(edited), pictureRemovalOf(key)]));
      report('info', 'notifications:attachments.changed');
    },

    /** Removes the selected picture. */
    async removeAttachment(_: undefined, state): Promise<void> {
      await remove(await orReport(state.attachments.selectedId));
      report('info', 'notifications:attachments.removed');
    },

    async removeAttachmentById(id: string): Promise<void> {
      await remove(id);
    },

    async removeSpecificAttachment({
      attachmentId,
      wosaId,
    }: {
      attachmentId?: string;
      wosaId?: string;
    }): Promise<void> {
      if (attachmentId && wosaId) await remove(attachmentId);
    },

    /** Removes the selected picture from a form. If the picture is stored, its record stays until the form is saved. */
    async removeCacheAttachment(_: undefined, state): Promise<void> {
      await removeFromForm(state.attachments.selectedId);
    },

    /** Gives a form that is opened again the pictures that it had. */
    async stageAttachments(pictures: CustomAttachment[]): Promise<void> {
      await Promise.all(pictures.map(({ key: _key, uri: _uri, ...picture }) => showPicture(picture, true)));
    },

    async clearCacheAttachment(objectType: string, state): Promise<void> {
      const staged = Object.values(state.attachments.cacheData[objectType] ?? {});
      await Promise.all(staged.map(({ key, uri }) => discard(key, uri)));
    },

    /** Forgets what a form did to the pictures of its ticket. Other forms keep theirs. */
    async clearStagedPictures(objectId: string, state): Promise<void> {
      const { objectData, removedKeys } = state.attachments;
      const staged = getStagedPictures(state, objectId);
      dispatch.attachments.setRemovedKeys(removedKeys.filter(key => !objectData[objectId]?.[key]));
      await Promise.all(staged.map(({ key, uri }) => discard(key, uri)));
    },

    deleteOldCopies: (): Promise<void> => deleteOldCopies(),

    /** Answers the path of a transparent picture, which replaces a cleared signature. */
    async generateTransparentSignature(): Promise<string> {
      const uri = generatePath('transparent_signature.png');
      await saveBase64ToFile({ uri, base64: transparentImage, isSkipWhenExist: true });
      return uri;
    },
  }),
});

/** A picture from a form. */
export interface RawImage {
  base64: string;
  name: string;
  metadata: { mimetype: string; size: number; extension: string };
}

/** The answer to a question of a checklist. */
interface AnswerOfChecklist {
  checklistDataId: string;
  checklistDataAnswerId: string;
  /** By default the selected assignment. */
  WorkOrderSchedulingAssignmentId?: string;
}

/** The record of a picture that answers a question. It has the id of the picture that it replaces. */
export function toAnswerPicture(
  { base64, name, metadata }: RawImage,
  { checklistDataId, checklistDataAnswerId, WorkOrderSchedulingAssignmentId }: AnswerOfChecklist,
  state: RootState,
): Promise<RecordOf<'Attachment'>> {
  const answered = selectWosaAttachments(state).find(
    ({ ObjectId, CheckListDataAnswerId }) =>
      ObjectId === checklistDataId && CheckListDataAnswerId === checklistDataAnswerId,
  );
  const picture = {
    DocumentId: answered?.key,
    Data: base64,
    Description: name,
    Extension: metadata.extension,
    MetaInformation: { MimeType: metadata.mimetype, Size: String(metadata.size) },
    ObjectType: 'CheckListData',
    ObjectId: checklistDataId,
    CheckListDataAnswerId: checklistDataAnswerId,
    WorkOrderSchedulingAssignmentId,
  };
  return toRecord(picture, state);
}

/** An order and a ticket can have the same id. Older pictures don't name the type of their owner. */
const canBelongTo = (type: string, { ObjectType }: CustomAttachment) =>
  ObjectType !== (type === 'Ticket' ? 'WorkOrder' : 'Ticket');

function put(state: State, attachment: CustomAttachment): State {
  const { key, isStaged, ObjectType = '', ObjectId = '', WorkOrderSchedulingAssignmentId } = attachment;
  const add = (held: Attachments, owner: string) => ({
    ...held,
    [owner]: { ...held[owner], [key]: attachment },
  });
  const rest = drop(state, key);
  if (isStaged) return { ...rest, cacheData: add(rest.cacheData, ObjectType) };
  if (ObjectType === 'Ticket' || !WorkOrderSchedulingAssignmentId)
    return { ...rest, objectData: add(rest.objectData, ObjectId) };
  return { ...rest, data: add(rest.data, WorkOrderSchedulingAssignmentId) };
}

function drop(state: State, key: string): State {
  const without = (held: Attachments) =>
    Object.fromEntries(Object.entries(held).map(([owner, { [key]: dropped, ...rest }]) => [owner, rest]));
  return {
    ...state,
    data: without(state.data),
    objectData: without(state.objectData),
    cacheData: without(state.cacheData),
  };
}

const startLoad = latestOnly();

/** Reads pictures and writes them into the cache. */
const readPictures = (query: ApiQuery & { joins?: undefined }) =>
  upToDate(['Attachment'], async () => {
    const found = await Api.get('Attachment', query);
    if (!found) return undefined;
    const pictures = [...found.values()].filter(({ Data }) => Data);
    return Promise.all(pictures.map(record => copyToCache(record, true)));
  });

const remove = (key: string) =>
  findHeld(store.getState(), key)?.isStaged ? removeFromForm(key) : orReport(save([pictureRemovalOf(key)]));

async function removeFromForm(key: string) {
  const state = store.getState();
  const held = findHeld(state, key);
  if (held?.isStaged) return discard(key, held.uri);
  const { removedKeys } = state.attachments;
  store.dispatch.attachments.setRemovedKeys([...removedKeys, key]);
}

export const findHeld = ({ attachments: { data, objectData, cacheData } }: RootState, key: string) =>
  [data, objectData, cacheData].flatMap(held => Object.values(held)).find(held => held[key])?.[key];

/** The pictures of the selected order: those of all its assignments and those without an assignment. */
export const selectWosaAttachments = createCachedSelector(
  state => [
    state.attachments.data,
    state.attachments.objectData[state.orders.selectedId],
    ...selectWosaGroupIds(state),
  ],
  (data, ofOrder = {}, ...ids) =>
    [...ids.map(id => data[id] ?? {}), ofOrder].flatMap(held => Object.values(held)),
);

/** The pictures that a form stores together with its ticket. */
export const getStagedPictures = ({ attachments }: RootState, objectId: string) =>
  Object.values(attachments.cacheData.Ticket ?? {}).filter(({ ObjectId }) => ObjectId === objectId);

/** The stored pictures that it deletes then. */
export const getRemovedKeys = ({ attachments }: RootState, objectId: string) =>
  attachments.removedKeys.filter(key => attachments.objectData[objectId]?.[key]);

/** The pictures of an order or a ticket, staged ones first. */
export const selectAttachments = createCachedSelector(
  (
    state,
    objectId: string,
    objectType: string = 'WorkOrder',
    documentTypes: readonly string[] = [ImageType.default],
  ) => [
    state.attachments.cacheData[objectType],
    state.attachments.removedKeys,
    objectType === 'WorkOrder' ? selectWosaAttachments(state) : state.attachments.objectData[objectId],
    objectType,
    objectId,
    ...documentTypes,
  ],
  (staged = {}, removedKeys, held = {}, objectType, objectId, ...documentTypes) => {
    const found = [...Object.values(staged), ...Object.values(held)].filter(
      ({ key }) => !removedKeys.includes(key),
    );
    return found.filter(
      picture =>
        picture.ObjectId === objectId &&
        canBelongTo(objectType, picture) &&
        (objectType !== 'WorkOrder' || documentTypes.includes(picture.DocumentType ?? '')),
    );
  },
);

/** The pictures of one of the order's assets. */
export const selectAssetAttachments = createCachedSelector(
  (state, objectId: string) => [selectWosaAttachments(state), objectId],
  (attachments, objectId) => attachments.filter(({ ObjectId }) => ObjectId === objectId),
);

export const selectedAttachment = (state: RootState) => findHeld(state, state.attachments.selectedId);

/** A transparent picture of 10 × 5 pixels. */
const transparentImage =
  'iVBORw0KGgoAAAANSUhEUgAAAAoAAAAFCAYAAAB8ZH1oAAAADElEQVR42mNgGEYAAADNAAGFTMC1AAAAAElFTkSuQmCC';
