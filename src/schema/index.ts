export * from './codes/filters';
export * from './codes/forms';
export * from './codes/integrations';
export * from './codes/others';
export * from './codes/permissions';
export * from './codes/products';
export * from './codes/records';
export * from './codes/routes';
export * from './codes/settings';
export * from './codes/statuses';
export * from './codes/times';
export { columnValue, storedValue } from './columns';
export { formOf, isNo, toDescribedForm, toList } from './describedForm';
export { hasElements, joinChange, joinRecords } from './elements';
export { fieldLists } from './fieldLists';
export {
  collectValues,
  isSameField,
  layOverValue,
  type NewValue,
  oldestFirst,
  splitValues,
} from './newValues';
export * from './pools';
export { type KindName, type RecordOf, schema } from './schema';
export * from './writtenPools';
