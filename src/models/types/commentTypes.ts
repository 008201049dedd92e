/*
 * Keeps the pool of comment types, and derives from it both the choices for a new comment and the
 * label of a single type.
 */
import { createCachedSelector } from '~/core/cachedSelector';
import { getTranslationByDescription } from '~/core/labels';
import type { RootState } from '~/core/store';
import { toItem } from '../pickerItems';
import { createPoolModel } from '../poolModel';
import { selectSettings } from '../settings/workOrderSettings';

export const commentTypes = createPoolModel('CommentType', 'CommentTypes');

/** The types that the selected order's settings allow. Null if the settings don't have a list. */
export const selectCommentTypesBySettings = createCachedSelector(
  state => [state.commentTypes, selectSettings(state, 'Comment.Types')],
  (commentTypes, allowed) => {
    // Null and an empty list differ: null means that there is no setting, an empty list that
    // nothing is allowed.
    if (!allowed) return null;
    const ids = Array.isArray(allowed) ? allowed : [];
    // The order is that of the pool. An allowed id without a record in the pool drops out.
    return Object.values(commentTypes)
      .filter(({ CommentTypeId = '' }) => ids.includes(CommentTypeId))
      .map(({ CommentTypeId, Descriptions }) => toItem(CommentTypeId, Descriptions));
  },
);

/**
 * An unknown id still gives an object, with the id as its key and an empty description.
 */
export const selectCommentType = createCachedSelector(
  (state: RootState, id: string = '') => [id, state.commentTypes[id]],
  (id, commentType) => ({ Key: id, Description: getTranslationByDescription(commentType?.Descriptions) }),
);
