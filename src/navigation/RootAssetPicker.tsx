import { StyleSheet, View } from 'react-native';
import { theme } from '~/components/theme';
import { AssetPickerScreen } from '~/features/assets/Picker/AssetPickerScreen';
import { useIsTablet } from '~/hooks/useIsTablet';
import { useTranslation } from '~/i18n';
import { useNavigation } from '~/routing/useNavigation';
import { NavigationHeader } from './header/NavigationHeader';
import { assetPicker } from './routes/route';
import { SplitModalFrame } from './split/SplitModalFrame';

/** The asset picker for forms that lie above all stacks. Within a stack, that draws the same frame. */
export function RootAssetPicker() {
  const { t } = useTranslation('screens');
  const isTablet = useIsTablet();
  const navigation = useNavigation();
  const { title, modalTitle, modalSubTitle, ...options } = assetPicker;
  if (isTablet)
    return (
      <SplitModalFrame
        {...options}
        modalTitle={modalTitle && t(modalTitle)}
        modalSubTitle={modalSubTitle && t(modalSubTitle)}
      >
        <AssetPickerScreen />
      </SplitModalFrame>
    );
  return (
    <View style={styles.screen}>
      <NavigationHeader title={t(title)} navigation={navigation} showBack />
      <AssetPickerScreen />
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1, backgroundColor: theme.colors.white } });
