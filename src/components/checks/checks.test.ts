/*
 * Tests createChecks without React or a real store, using a small state object and one sample
 * check. The tests play the part of the status flow and the cards: they enable the checks,
 * register the sample, ask for a status and look at the results. The state is changed in place
 * between the steps, and the checks see that at their next run because they read it through a
 * function.
 */
import { expect, test, vi } from 'vitest';
import type { RootState } from '~/core/store';
import { createChecks, type Validator } from './checks';

/** Wants as many comments as when the card was first shown, and one more, to finish. */
const comment: Validator<'Comment', number> = {
  key: 'Comment',
  isMandatory: settings => settings?.IsMandatory === true,
  preservedState: state => countOf(state),
  // Any status but FINISHED gets undefined, which means no opinion and leaves no result. For
  // FINISHED the count must exceed the preserved one: 0 against 0 fails, 1 against 0 passes.
  validation: ({ status, rootState }, before = 0) =>
    status === 'FINISHED' ? { isValid: countOf(rootState) > before } : undefined,
};
const countOf = ({ comments }: RootState) => Object.keys(comments ?? {}).length;

/**
 * Each call builds its own state and checks, so nothing leaks from one test into another.
 */
function openOrder(IsMandatory = true, IsPoolOrder = false) {
  const order = { OrderId: '1', OrderTypeId: 'REPAIR', OrganizationId: 'SOUTH', IsPoolOrder };
  const settings = { RelevantOrderTypes: ['REPAIR'], Organizations: ['SOUTH'], Comment: { IsMandatory } };
  const state = {
    orders: { byId: { 1: order }, selectedId: '1' },
    workOrderSettings: { 1: settings },
    comments: {} as object,
  };
  return { state, checks: createChecks(() => state as unknown as RootState) };
}

test('mandatory work holds a status up until it is done', () => {
  const { state, checks } = openOrder();
  // Registering before enable does nothing, so the next line passes although the work is mandatory
  // and not done.
  checks.register(comment);
  expect(checks.validate('FINISHED')).toBe(true);

  checks.enable();
  checks.register(comment);
  expect(checks.validate('PAUSED')).toBe(true);
  expect(checks.validate('FINISHED')).toBe(false);
  expect(checks.getValidationResult('Comment')).toEqual({ isMandatory: true, isValid: false });

  const listener = vi.fn();
  checks.subscribe(listener);
  state.comments = { 1: {} };
  // Repeats the last status asked for, FINISHED. The second repeat below gives equal results, so
  // the listener isn't called again.
  checks.repeat();
  expect(checks.getValidationResult('Comment')).toEqual({ isMandatory: true, isValid: true });
  expect(listener).toHaveBeenCalledOnce();
  checks.repeat();
  expect(listener).toHaveBeenCalledOnce();
});

test('a check counts while one of its cards is shown, and compares with how the first one began', () => {
  const { state, checks } = openOrder();
  checks.enable();
  const hideCards = [checks.register(comment), checks.register(comment)];
  hideCards[0]?.();
  expect(checks.validate('FINISHED')).toBe(false);
  // Both registrations share one entry, whose count of shown cards now falls from 1 to 0. The
  // check is then skipped, and its earlier result disappears.
  hideCards[1]?.();
  expect(checks.getValidationResult('Comment')).toBeUndefined();
  expect(checks.validate('FINISHED')).toBe(true);

  // The entry outlived its cards with the preserved count 0, so one comment is enough. Had the
  // count been taken anew here, 1 would not exceed 1 and the status would be held up.
  state.comments = { 1: {} };
  checks.register(comment);
  expect(checks.validate('FINISHED')).toBe(true);
});

test('an order begins without the checks of the last one', () => {
  const { checks } = openOrder();
  checks.enable();
  checks.register(comment);
  expect(checks.validate('FINISHED')).toBe(false);
  checks.enable();
  expect(checks.validate('FINISHED')).toBe(true);
});

// The two cases pass for different reasons: the optional check is registered but skipped when
// validating, while for a pool order register ignores it.
test.each([
  ['optional', openOrder(false)],
  ['in the pool', openOrder(true, true)],
])('work on an order that is %s holds nothing up', (_, { checks }) => {
  checks.enable();
  checks.register(comment);
  expect(checks.validate('FINISHED')).toBe(true);
  expect(checks.getValidationResult('Comment')).toBeUndefined();
});
