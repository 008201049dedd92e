/*
 * Checks that a required field of the customer may stay empty only where the line has an empty
 * quantity.
 */
import { expect, it } from 'vitest';
import { schemaBuilder } from '~/components/form';
import { getOwnFieldRules } from './useOwnFields';

it.each([
  ['a quantity', { quantity: '2' }, false],
  ['no quantity', { quantity: '' }, true],
  ['a unit with a serial number', {}, false],
])('asks for a required field of a line with %s', (_, line, isValid) => {
  const extensions = getOwnFieldRules([{ Property: 'ExtensionFieldOne', isRequired: true }]);
  // Nested as in a line, since the rule looks up the quantity in the object around the extensions.
  const schema = schemaBuilder.object({ extensions });
  expect(schema.isValidSync({ ...line, extensions: {} })).toBe(isValid);
  expect(schema.isValidSync({ ...line, extensions: { ExtensionFieldOne: ['worn'] } })).toBe(true);
});
