import { View, type ViewProps } from 'react-native';

interface GroupProps extends ViewProps {
  /** Points between the children, and between the lines when they wrap. */
  space?: number;
  direction?: 'row' | 'column';
}

/** Lays out tags, chips and the like. */
export function Group({ children, space = 8, direction = 'row', style, ...rest }: GroupProps) {
  if (!children) return null;
  return (
    <View {...rest} style={[{ flexDirection: direction, flexWrap: 'wrap', gap: space }, style]}>
      {children}
    </View>
  );
}
