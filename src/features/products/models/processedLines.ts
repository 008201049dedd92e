import { dialogs } from '~/core/dialogs';
import { distinct } from '~/core/helpers/lists';
import { generateKey } from '~/core/labels';
import { store } from '~/core/store';
import { getGlobalT, type TextKey } from '~/i18n';
import { UtilsManager } from '~/platform';
import { isLineLocked, type StagedEntry } from '../rules/ledger';
import { getDifference, isRefused } from '../rules/processed';
import { findRow } from '../rules/rows';
import { isExchangeLocked } from '../rules/units';
import { selectConfirmations, selectExchanges, selectStaged } from './orderParts';

/**
 * The back end can process a line while somebody changes it. Such a change could never be stored, so this stages in its place
 * what can still be done, and tells the user about it.
 */
export async function restageProcessed(): Promise<StagedEntry[]> {
  const state = store.getState();
  const lines = new Map(selectConfirmations(state).map(line => [line.ProductConfirmationId, line]));
  const exchanges = new Map(selectExchanges(state).map(exchange => [exchange.ComponentExchangeId, exchange]));
  const replaced = new Map<StagedEntry, StagedEntry[]>();
  const refused: StagedEntry[] = [];
  for (const entry of selectStaged(state)) {
    const { cloudId, component } = entry;
    const held = lines.get(cloudId) ?? {};
    if (!isLineLocked(held) && !isExchangeLocked(exchanges.get(component?.componentId))) continue;
    if (isRefused(entry, held)) refused.push(entry);
    const entries = getDifference(entry, held);
    replaced.set(
      entry,
      await Promise.all(
        entries.map(async entry => ({ ...entry, cloudId: await UtilsManager.generateUUID() })),
      ),
    );
  }
  if (!replaced.size) return [];
  const changed = new Set(Array.from(replaced.keys(), ({ cloudId }) => cloudId));
  // The user may have staged more while the ids were drawn.
  const assignmentId = state.workOrderSchedulingAssignment.selectedId;
  const entries = store.getState().products.staged[assignmentId] ?? [];
  const isOutdated = ({ besides = '' }: StagedEntry) => changed.has(besides);
  store.dispatch.products.setStaged({
    assignmentId,
    entries: entries.flatMap(entry => replaced.get(entry) ?? (isOutdated(entry) ? [] : entry)),
  });
  tellAbout([
    ['notifications:product.bookedAside', [...replaced.values()].flat()],
    ['notifications:product.booked', refused],
  ]);
  return refused;
}

/** Shows each text with the names of the parts that it is about. */
export function tellAbout(told: [text: TextKey, parts: StagedEntry[]][], title: TextKey = 'commons:warning') {
  const t = getGlobalT();
  const { data } = store.getState().products;
  const nameOf = (entry: StagedEntry) =>
    entry.title || findRow(data, entry)?.ProductText.Text || generateKey(entry.productId);
  const texts = told.flatMap(([text, parts]) =>
    parts.length ? [t(text), ...distinct(parts.map(nameOf))].join('\n') : [],
  );
  if (texts.length) dialogs.showModal({ title: t(title), showClose: true, children: texts.join('\n\n') });
}
