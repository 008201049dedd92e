/** The platform's scrolling list. */
export { FlatList as ListView } from 'react-native';
