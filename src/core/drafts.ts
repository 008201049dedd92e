import { perSession } from '~/platform';
import { GlobalContext } from './globalContext';
import { store } from './store';

/** The unsaved input of a form. */
interface Draft {
  /** What the form is for, such as a new comment on this order. */
  form: string;
  input: unknown;
}

interface Drafts {
  /** The open forms with unsaved input. */
  open: Set<() => Draft>;
  /** The drafts of an earlier run whose forms haven't opened since. They are read when the first form opens. */
  left?: Promise<Draft[]>;
  /** Whether the device may hold drafts. */
  isStored: boolean;
}

/** A draft can contain photos. So those of forms that the user never opens again mustn't pile up. */
const MOST = 10;

const current = perSession((): Drafts => ({ open: new Set(), isStored: false }));

const variable = () => `drafts~${store.getState().app.user.Email}`;

/**
 * Stores the unsaved input of all open forms, in case the phone or the browser ends the app. Resolves once it is stored. If there
 * is no room for it, nobody is told, since the forms still have it.
 */
export const storeDrafts = (): Promise<void> => write(current());

async function write(own: Drafts, except?: Draft) {
  const left = (await own.left) ?? [];
  const drafts = [...left.filter(draft => draft !== except), ...Array.from(own.open, read => read())];
  own.isStored ||= left.length > 0 || drafts.length > 0;
  if (!own.isStored) return;
  if (drafts.length) await GlobalContext.write(variable(), drafts.slice(-MOST));
  else await GlobalContext.clear(variable());
}

/**
 * Has the input of a form stored whenever the app leaves the screen. The answered function ends this, and forgets what is stored.
 * Call it once the input is saved or the user has left the form.
 */
export function holdDraft(read: () => Draft): () => void {
  const own = current();
  own.open.add(read);
  return () => {
    own.open.delete(read);
    // After a logout the draft waits for its owner.
    if (own.isStored && own === current()) write(own);
  };
}

/**
 * Answers what a form held when the app ended. The device forgets it before, so that input with which the form can't be drawn
 * fails only once. If the user has left the form meanwhile, the draft waits until it opens again.
 */
export async function takeDraft(form: string, isOpen: () => boolean): Promise<unknown> {
  const own = current();
  own.left ??= GlobalContext.read<Draft[]>(variable()).then(found => found ?? []);
  const left = await own.left;
  const draft = left.findLast(held => held.form === form);
  if (!draft || !isOpen()) return undefined;
  await write(own, draft);
  if (!isOpen() || !left.includes(draft)) return void write(own);
  left.splice(left.indexOf(draft), 1);
  return draft.input;
}
