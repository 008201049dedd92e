import { duringSession, perSession } from '~/platform';
import { GlobalContext } from './globalContext';
import { logFailure } from './log';
import { store } from './store';

/** The unsaved input of a form that was open when the app ended. */
interface Draft {
  name: string;
  input: unknown;
}

interface Drafts {
  /** The open forms. Each answers its unsaved input, if there is any. */
  open: Set<() => Draft>;
  /** The drafts whose forms haven't opened again. They are read when the first form opens. */
  left?: Promise<Draft[]>;
  /** Whether the device may hold drafts. */
  isStored: boolean;
  /** How often the app has asked to store the drafts, since it may end. */
  exits: number;
}

/** A draft can contain photos. So those of forms that the user never opens again mustn't pile up. */
const MOST = 10;

const current = perSession((): Drafts => ({ open: new Set(), isStored: false, exits: 0 }));

const variable = () => `drafts~${store.getState().app.user.Email}`;

/**
 * Stores the unsaved input of all open forms, in case the phone or the browser ends the app. Answers for how many forms that has
 * worked. If there is no room for it, nobody is told, since the forms still have it.
 */
export function storeDrafts(): Promise<number> {
  const own = current();
  own.exits++;
  return write(own);
}

/**
 * Wrap the save of a form in this if the form changes what is stored already. The last draft can contain older input, which mustn't
 * come back over the stored one: whether the app ends during the save or, if the form stays open, later.
 */
export async function saveWithDrafts<Answer>(save: () => Promise<Answer>): Promise<Answer> {
  await storeDrafts();
  try {
    return await save();
  } finally {
    await storeDrafts();
  }
}

async function write(own: Drafts, except?: Draft) {
  const left = (await own.left) ?? [];
  const edited = Array.from(own.open, read => read()).filter(({ input }) => input);
  const drafts = [...left.filter(draft => draft !== except), ...edited];
  own.isStored ||= left.length > 0 || drafts.length > 0;
  if (!own.isStored) return 0;
  const isDone = drafts.length
    ? await GlobalContext.write(variable(), drafts.slice(-MOST))
    : await GlobalContext.clear(variable());
  return isDone ? edited.length : 0;
}

/**
 * Call this when a form opens, and the answered function when it closes. Until then `storeDrafts` also stores the unsaved input of
 * this form: what `read` answers. If the app has ended with the same form open, `restore` gets the input of that time.
 */
export function openDraft<Input>(
  name: string,
  read: () => Input | undefined,
  restore: (input: Input) => unknown,
): () => void {
  const own = current();
  const form = () => ({ name, input: read() });
  async function bringBack() {
    const input = await take(own, name, () => own.open.has(form));
    if (!input) return;
    await restore(input as Input);
    // The device has forgotten the input, in case the form fails with it. A form that stands for a second works.
    await duringSession(new Promise(resolve => setTimeout(resolve, 1000)));
    await write(own);
  }
  own.open.add(form);
  bringBack().catch(failure => logFailure('Cannot bring back the input of a form: ', failure));
  return () => {
    own.open.delete(form);
    // After a logout the draft waits for its owner.
    if (own.isStored && own === current()) write(own);
  };
}

function readLeft(own: Drafts): Promise<Draft[]> {
  own.left ??= GlobalContext.read<Draft[]>(variable()).then(found => found ?? []);
  return own.left;
}

/** Whether a draft waits for its form to open again. */
export const hasDraft = async (name: string) => (await readLeft(current())).some(held => held.name === name);

/**
 * Answers a draft once the device has forgotten it, so that a form that can't be drawn with it fails only once. If the user has
 * left the form meanwhile, which stores all drafts again, this one waits until it opens the next time.
 */
async function take(own: Drafts, name: string, isOpen: () => boolean) {
  const { exits } = own;
  const left = await readLeft(own);
  const draft = left.findLast(held => held.name === name);
  if (!draft || !isOpen()) return undefined;
  await write(own, draft);
  // The user has gone to another app meanwhile, during which the phone may end this one.
  if (own.exits > exits) await write(own);
  const place = left.indexOf(draft);
  if (!isOpen() || place < 0) return undefined;
  left.splice(place, 1);
  return draft.input;
}
