import { distinct } from '~/core/helpers/lists';
import { QueryOperator, QueryOptions, type RecordOf } from '~/schema';

type Rule = NonNullable<RecordOf<'WorkOrderCreationSettings'>['CheckListRules']>[number];

const lists = ['CheckListIds', 'WorkCompleteCheckListIds', 'WorkPermitCheckListIds'] as const;

/** The checklists that a new order gets: those of all rules that hold for its values. */
export function getChecklistRules(
  rules: Rule[],
  values: object,
): { [List in (typeof lists)[number]]?: string[] } {
  const holding = rules.filter(({ Conditions = [] }) => {
    const results = Conditions.map(({ Comparator, Key = '', Values }) =>
      compareValues(Comparator, Values, (values as Record<string, unknown>)[Key]),
    );
    return results.length > 0 && Conditions.every(({ Operator }) => compareOperator(Operator, results));
  });
  if (!holding.length) return {};
  return Object.fromEntries(lists.map(list => [list, distinct(holding.flatMap(rule => rule[list] ?? []))]));
}

/** Whether one condition holds. "Unequal" does as soon as one of its values differs. */
export function compareValues(comparator: number | undefined, values: unknown[] = [], value: unknown) {
  // Settings may hold a number as a text.
  // biome-ignore lint/suspicious/noDoubleEquals: so that "5" equals 5
  if (comparator === QueryOptions.EQUALS) return values.some(entry => entry == value);
  return comparator === QueryOptions.UNEQUAL && values.some(entry => entry !== value);
}

/** Whether a condition's operator holds for the results of all conditions of its rule. */
export function compareOperator(operator: number | undefined, results: boolean[]): boolean {
  if (operator === QueryOperator.AND) return results.every(Boolean);
  return operator === QueryOperator.OR && results.some(Boolean);
}
