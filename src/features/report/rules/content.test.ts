/*
 * Checks how the marks of a document node are resolved, first through a table of nodes with their
 * results, then through placeholders that must throw. Both share one data object and one set of
 * printed form values.
 */
import { expect, test } from 'vitest';
import { type Node, toContent } from './content';
import { toFormValues } from './formEntries';

/**
 * The name has quotes and a placeholder of its own: it must survive being put into JSON, and its
 * placeholder must not be filled a second time.
 */
const data = {
  name: 'Ada "the pump" {{meta.currentPage}}',
  parts: [{ title: 'Seal' }],
  meta: { currentPage: 2 },
};
/**
 * Printed for 'DE' while the nodes are resolved for 'EN', so 1.5 becomes "1,5" here, before any
 * node refers to it.
 */
const forms = toFormValues(
  [
    { id: 'safe', type: 'checkbox', value: true },
    { id: 'page', type: 'input-text', value: 'Page {{meta.currentPage}}' },
    { id: 'cause', type: 'dropdown', $json: '{"value": {"value": "{{name}}"}}' },
    { id: 'day', type: 'date', value: '' },
    { id: 'litres', type: 'input-number', value: 1.5 },
  ],
  data,
  'DE',
);

test.each<[Node, unknown]>([
  ['{{name}}', '{{name}}'],
  [{ $text: '{{ meta.currentPage }}/{{meta.unknown}}/{{constructor.name}}' }, { text: '2//' }],
  [{ $text: 'x', $translation: 'serviceReport:title' }, { text: 'Customer report' }],
  [{ $json: '[{"text": "{{name}}"}, "{{parts.0.title}}"]' }, [{ text: data.name }, 'Seal']],
  [{ $form: 'safe' }, { text: '[X]' }],
  [{ $form: 'page' }, { text: 'Page 2' }],
  [{ $form: 'cause' }, { text: [data.name] }],
  [{ $form: 'day' }, { text: ' ' }],
  [{ $form: 'litres' }, { text: '1,5' }],
  [{ $form: 'unknown', text: 'old' }, { text: '' }],
  [{ $form: 'unknown' }, 'form id is not defined: unknown'],
  [
    { image: '', width: 10 },
    { text: ' ', width: 10 },
  ],
  [
    { table: { body: [[{ $text: '{{parts.0.title}}' }, null]] } },
    { table: { body: [[{ text: 'Seal' }, null]] } },
  ],
])('%j becomes %j', (node, expected) => {
  expect(toContent(node, { language: 'EN', data, forms })).toEqual(expected);
});

test.each(['{{name', '{{}}', '{{a b}}'])('%s is refused', $text => {
  expect(() => toContent({ $text }, { language: 'EN', data })).toThrow('placeholder');
});
