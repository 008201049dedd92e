import type { UseFormReturn } from 'react-hook-form';
import { serializeExtensionFields } from '~/models/assets/extensionFieldValues';
import { joinChange, type RecordOf } from '~/schema';

type Ticket = RecordOf<'Ticket'>;
type Item = NonNullable<Ticket['Items']>[number];
type Task = NonNullable<Ticket['Tasks']>[number];
type Action = NonNullable<Ticket['Actions']>[number];

/** A code of a catalogue. Its text is looked up where it is shown. */
export interface CodeValue {
  code: string;
  group: string;
}

/** One entry in a list of the form. `stored` is the record's entry that it came from. */
interface SubItem<Stored> {
  stored?: Stored;
  IsDeleted?: boolean;
}

export interface ItemEntry extends SubItem<Item> {
  ItemId: string;
  Damage?: CodeValue;
  DamageDescription?: string;
  Cause?: CodeValue;
  CauseDescription?: string;
  Part?: CodeValue;
}

interface TaskEntry extends SubItem<Task> {
  /** The linked item. */
  ItemId?: string;
  Task?: CodeValue;
  TaskDescription?: string;
}

interface ActionEntry extends SubItem<Action> {
  Action?: CodeValue;
  ActionDescription?: string;
}

/** The values of the ticket form. Settings name its fields by their paths. */
export interface TicketFormValues {
  TicketType: string;
  Details: {
    Title: string;
    Description: string;
    Reporter: string;
    Asset: { assetId?: string; locationId?: string };
    Priority: string;
    StartDate?: number | null;
    EndDate?: number | null;
    Organization: string;
    Status: string;
  };
  Damage: {
    Location: CodeValue;
    StartDate?: number | null;
    EndDate?: number | null;
    HasBreakDown: boolean;
    BreakdownDuration: string | number | null;
  };
  Items: ItemEntry[];
  Tasks: TaskEntry[];
  Actions: ActionEntry[];
  extensions: Record<string, string | string[]>;
}

/** What the lists of a ticket and their editor need of its form. */
export type TicketForm = Pick<UseFormReturn<TicketFormValues>, 'control' | 'getValues' | 'setValue'>;

const toCode = (group = '', code = ''): CodeValue => ({ group, code });

/** The form's lists for a stored ticket. */
export const toSubItems = ({ Items = [], Tasks = [], Actions = [] }: Ticket) => ({
  Items: Items.map(
    (stored): ItemEntry => ({
      stored,
      ItemId: stored.ItemId ?? '',
      IsDeleted: stored.IsDeleted,
      Damage: toCode(stored.DamageGroup, stored.DamageCode),
      DamageDescription: stored.DamageDescription ?? '',
      Cause: toCode(stored.CauseGroup, stored.CauseCode),
      CauseDescription: stored.CauseDescription ?? '',
      Part: toCode(stored.PartGroup, stored.PartCode),
    }),
  ),
  Tasks: Tasks.map(
    (stored): TaskEntry => ({
      stored,
      ItemId: stored.ItemId ?? '',
      IsDeleted: stored.IsDeleted,
      Task: toCode(stored.TaskGroup, stored.TaskCode),
      TaskDescription: stored.TaskDescription ?? '',
    }),
  ),
  Actions: Actions.map(
    (stored): ActionEntry => ({
      stored,
      IsDeleted: stored.IsDeleted,
      Action: toCode(stored.ActionGroup, stored.ActionCode),
      ActionDescription: stored.ActionDescription ?? '',
    }),
  ),
});

const fromItem = ({ ItemId, IsDeleted, Damage, Cause, Part, ...texts }: ItemEntry): Item => ({
  ItemId,
  IsDeleted: IsDeleted ?? false,
  DamageGroup: Damage?.group ?? '',
  DamageCode: Damage?.code ?? '',
  DamageDescription: texts.DamageDescription ?? '',
  CauseGroup: Cause?.group ?? '',
  CauseCode: Cause?.code ?? '',
  CauseDescription: texts.CauseDescription ?? '',
  PartGroup: Part?.group ?? '',
  PartCode: Part?.code ?? '',
});

const fromTask = ({ ItemId = '', IsDeleted = false, Task, TaskDescription = '' }: TaskEntry): Task => ({
  ItemId,
  IsDeleted,
  TaskGroup: Task?.group ?? '',
  TaskCode: Task?.code ?? '',
  TaskDescription,
});

const fromAction = ({ IsDeleted = false, Action, ActionDescription = '' }: ActionEntry): Action => ({
  IsDeleted,
  ActionGroup: Action?.group ?? '',
  ActionCode: Action?.code ?? '',
  ActionDescription,
});

const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);

/** The lists as they are stored. What the user hasn't changed about an entry stays exactly as it was. */
const toLists = ({
  Items,
  Tasks,
  Actions,
}: Pick<TicketFormValues, 'Items' | 'Tasks' | 'Actions'>): Ticket => ({
  Items: Items.map(entry => layOver(entry, fromItem(entry))),
  Tasks: Tasks.map(entry => layOver(entry, fromTask(entry))),
  Actions: Actions.map(entry => layOver(entry, fromAction(entry))),
});

const layOver = <Stored extends object>({ stored }: SubItem<Stored>, after: Stored): Stored =>
  ({
    ...stored,
    ...Object.fromEntries(
      Object.entries(after).filter(
        ([name, value]) => !stored || (value || '') !== (stored[name as keyof Stored] || ''),
      ),
    ),
  }) as Stored;

const HOUR = 60 * 60_000;

/** The damage of a ticket. Where its end isn't shown, it is an hour after the start. */
function toDamage({ Damage }: TicketFormValues, isEndShown: boolean): NonNullable<Ticket['DamageDetails']> {
  const { StartDate, EndDate, Location, HasBreakDown, BreakdownDuration } = Damage;
  return {
    BreakdownDuration: Number(BreakdownDuration) || 0,
    DamageLocationCode: Location.code,
    DamageLocationGroup: Location.group,
    HasBreakdown: HasBreakDown,
    DamageStartDate: StartDate ?? undefined,
    DamageEndDate: isEndShown ? (EndDate ?? undefined) : (StartDate ?? Date.now()) + HOUR,
  };
}

function toFields({ TicketType, Details, extensions }: TicketFormValues): Ticket {
  const { Asset, Title, Description, Reporter, Priority, StartDate, EndDate, Organization } = Details;
  return {
    TicketType,
    Title,
    Description,
    AssetId: Asset.assetId ?? '',
    AssetLocationId: Asset.locationId ?? '',
    Priority,
    ReportedBy: Reporter,
    OrganizationId: Organization,
    StartDate: StartDate ?? undefined,
    EndDate: EndDate ?? undefined,
    ...serializeExtensionFields(extensions),
  };
}

/** The fields of `after` that differ from those of `before`. A value that is gone becomes `empty`. */
const differing = <Fields extends object>(before: Fields | undefined, after: Fields): Partial<Fields> =>
  Object.fromEntries(
    Object.entries(after).filter(([name, value]) => !isSame(value, before?.[name as keyof Fields])),
  ) as Partial<Fields>;

/**
 * What the user has changed about a ticket. `initial` are the values with which the form was opened; without them the
 * ticket is new. `held` is the ticket as it is stored now.
 */
export function getTicketChanges(
  values: TicketFormValues,
  initial: TicketFormValues | undefined,
  { held = {}, isDamageEndShown }: { held?: Ticket; isDamageEndShown: boolean },
): Ticket {
  const after = toFields(values);
  const before = initial && toFields(initial);
  const emptied = Object.keys(before ?? {}).filter(
    name => name.startsWith('ExtensionField') && !(name in after),
  );
  const damage = differing(initial && toDamage(initial, true), toDamage(values, isDamageEndShown));
  // The end that isn't shown only changes with the start.
  if (initial && !isDamageEndShown && !damage.DamageStartDate) delete damage.DamageEndDate;

  const changes: Ticket = {
    ...differing(before, after),
    ...Object.fromEntries(emptied.map(name => [name, []])),
  };
  if (Object.keys(damage).length) changes.DamageDetails = { ...held.DamageDetails, ...damage };
  // Somebody else may have changed the lists since the form was opened.
  const lists = joinChange<Ticket>('Ticket', {
    seen: initial && toLists(initial),
    given: toLists(values),
    held: { Items: held.Items, Tasks: held.Tasks, Actions: held.Actions },
  });
  for (const name of ['Items', 'Tasks', 'Actions'] as const)
    if (!isSame(values[name], initial?.[name])) Object.assign(changes, { [name]: lists[name] });
  return changes;
}
