import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { View } from 'react-native';
import { createStylesheet, spacing } from '../theme';
import { Footer } from './Footer';

interface ScreenState {
  showFab: boolean;
  showFooter: boolean;
}

const hidden: ScreenState = { showFab: false, showFooter: false };

const ScreenContext = createContext<[ScreenState, (change: Partial<ScreenState>) => void]>([
  hidden,
  () => undefined,
]);

interface ScreenContainerProps {
  children?: ReactNode;
  /** A floating button and a footer. They show once the screen asks for them with `useScreen`. */
  layout?: { fab?: ReactNode; footer?: ReactNode };
}

/** The frame of a screen: its content, a floating button and a footer. */
export function ScreenContainer({ children, layout }: ScreenContainerProps) {
  const [state, setState] = useState(hidden);
  if (!children) return null;
  return (
    <ScreenContext value={[state, change => setState(current => ({ ...current, ...change }))]}>
      <View style={styles.screen}>
        <View style={styles.content}>{children}</View>
        {state.showFab && layout?.fab}
        {state.showFooter && layout?.footer && <Footer>{layout.footer}</Footer>}
      </View>
    </ScreenContext>
  );
}

/**
 * Shows and hides the floating button and the footer of the `ScreenContainer` around the calling component. Only the
 * first `initial` counts.
 */
export function useScreen(initial?: Partial<ScreenState>) {
  const [state, change] = useContext(ScreenContext);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only when the caller is first shown
  useEffect(() => change({ ...hidden, ...initial }), []);
  return {
    isFabVisible: state.showFab,
    isFooterVisible: state.showFooter,
    setFabVisible: (showFab: boolean) => change({ showFab }),
    setFooterVisible: (showFooter: boolean) => change({ showFooter }),
  };
}

const styles = createStylesheet(() => ({
  screen: { flex: 1 },
  content: { flex: 1, padding: spacing.m },
}));
