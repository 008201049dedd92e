import { useState } from 'react';
import { store } from '~/core/store';
import type { AnyForm } from '~/headless/forms/useForm';
import { selectAttachments } from '~/models/attachments/attachments';
import { useDraft } from './useDraft';

/** The fields that the user has changed, by their paths. */
type Changed = Record<string, unknown>;

interface Options {
  /** The new record for which the form stages pictures. */
  owner?: { ObjectType: 'Ticket' | 'WorkOrder'; ObjectId: string };
  /** Called before these fields get their values back. */
  prepare?: (changed: Changed) => void;
}

/** Keeps the unsaved input of a form from `useForm`, as `useDraft` does, with its pictures. */
export function useFormDraft(name: string | undefined, form: AnyForm, { owner, prepare }: Options = {}) {
  const getPictures = () =>
    owner ? selectAttachments(store.getState(), owner.ObjectId, owner.ObjectType) : [];
  /** The form can open with pictures, such as those of a refused order. */
  const [atFirst] = useState(getPictures);
  useDraft(
    name,
    () => {
      const [changed, pictures] = [readChanged(form), getPictures()];
      return Object.keys(changed).length || pictures.length ? { changed, pictures } : undefined;
    },
    async ({ changed, pictures }) => {
      const fields = Object.entries(changed).filter(([name]) => !form.getFieldState(name).isDirty);
      prepare?.(Object.fromEntries(fields));
      for (const [name, value] of fields) form.setValue(name, value, { shouldDirty: true });

      const { removeAttachmentById, stageAttachments } = store.dispatch.attachments;
      const isKept = (key: string) => pictures.some(picture => picture.key === key);
      const removed = atFirst.filter(({ key, isStaged }) => isStaged && !isKept(key));
      await Promise.all(removed.map(({ key }) => removeAttachmentById(key)));
      await stageAttachments(pictures.map(picture => ({ ...picture, ...owner })));
    },
  );
}

/** A list that has no field of its own counts as a whole. */
function readChanged({ control, getFieldState, getValues }: AnyForm): Changed {
  const values = getValues();
  const lists = Object.keys(values).filter(name => Array.isArray(values[name]));
  const changed = [...control._names.mount, ...lists].filter(name => getFieldState(name).isDirty);
  return Object.fromEntries(changed.map(name => [name, getValues(name)]));
}
