import { type ReactNode, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { theme } from '~/components/theme';
import { useDialogFocus, useEscape } from '~/device/focus/dialogFocus';
import { AssetPickerScreen } from '~/features/assets/Picker/AssetPickerScreen';
import { useIsTablet } from '~/hooks/useIsTablet';
import { useTranslation } from '~/i18n';
import { useNavigation } from '~/routing/useNavigation';
import { NavigationHeader } from './header/NavigationHeader';
import { assetPicker } from './routes/route';
import { titles } from './routes/titles';
import { SplitModalFrame } from './split/SplitModalFrame';

/** The asset picker for forms that lie above all stacks. Within a stack, that draws the same frame. */
export function RootAssetPicker() {
  const { t } = useTranslation('screens');
  // The picker keeps its first frame. When a tablet is turned, another one would draw it anew, without the choice.
  const [isDialog] = useState(useIsTablet());
  const navigation = useNavigation();
  const { modalTitle, modalSubTitle, ...options } = assetPicker;
  const title = t(titles.ASSET_PICKER_VIEW);
  if (isDialog)
    return (
      <SplitModalFrame
        {...options}
        liesOverAll
        modalTitle={modalTitle && t(modalTitle)}
        modalSubTitle={modalSubTitle && t(modalSubTitle)}
      >
        <AssetPickerScreen />
      </SplitModalFrame>
    );
  return (
    <Screen title={title} onEscape={navigation.goBack}>
      <NavigationHeader title={title} navigation={navigation} showBack />
      <AssetPickerScreen />
    </Screen>
  );
}

interface ScreenProps {
  title: string;
  onEscape: () => void;
  children: ReactNode;
}

/** Keeps the form below out of reach. */
function Screen({ title, onEscape, children }: ScreenProps) {
  const ref = useRef<View>(null);
  useDialogFocus(ref);
  useEscape(ref, onEscape);
  return (
    <View ref={ref} role="dialog" aria-modal aria-label={title} tabIndex={-1} style={styles.screen}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, outlineWidth: 0, backgroundColor: theme.colors.white },
});
