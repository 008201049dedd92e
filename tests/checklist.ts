/*
 * Builds a checklist for tests from its stored questions, as a record and a base64 file that share
 * the id, with all questions in one section.
 */
import type { ChecklistDefinition } from '~/models/checklists/document';

/**
 * `btoa` throws on characters beyond Latin-1, so ids and titles have to stay within it.
 */
export const toChecklistFile = (filename: string, content: string) => ({
  containername: 'CheckList',
  path: '',
  filename,
  mimeType: 'application/json',
  base64Data: btoa(content),
});

/** A checklist with these questions, as a record and a file. The ids are the titles. */
export function checklistOf(
  id: string,
  CheckListType: string,
  store: NonNullable<ChecklistDefinition['store']>,
) {
  const names = Object.keys(store);
  const questions = names.map(storeId => ({ id: storeId, storeId, translationId: storeId }));
  const sections = [{ id: 'all', storeId: 'all', questions }];
  const translations = { en: Object.fromEntries(names.map(name => [name, name])) };
  return {
    record: { CheckListId: id, CheckListType, Title: id },
    file: toChecklistFile(id, JSON.stringify({ id, sections, store, translations })),
  };
}
