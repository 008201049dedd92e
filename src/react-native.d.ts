import 'react-native';

declare module 'react-native' {
  interface ViewProps {
    /** Attributes of the element in the browser: `{ showsMore: '' }` becomes `data-shows-more`. */
    dataSet?: Record<string, string | number>;
  }
  interface TextProps extends Pick<ViewProps, 'dataSet'> {}
}
