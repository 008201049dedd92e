/*
 * Lays out a dark page with the logo above the given children, centred while they fit and
 * scrolling when they don't. The version label comes after the scroll view and is positioned
 * absolutely, so it stays in its corner while the content moves. `AuthButton` lets its props
 * replace the label type and colour, but its own style comes last and wins over a passed one.
 */
import { Image, StyleSheet, View, type ViewProps } from 'react-native';
import { images } from '~/assets/images';
import { getPlatform } from '~/device/launch';
import { useTranslation } from '~/i18n';
import { kitTheme, spacing } from '~/kit/theme';
import { AppVersionLabel } from './AppVersionLabel';
import { Button, type ButtonProps } from './Button';
import { KeyboardAwareScrollView } from './KeyboardScrollView';

/** The dark page for the start of the app and the login. */
export function AuthLayout({ children, ...rest }: ViewProps) {
  const { t } = useTranslation('components');
  return (
    <View role="main" style={styles.page}>
      <KeyboardAwareScrollView contentContainerStyle={styles.content}>
        <View {...rest} style={styles.container}>
          <View style={styles.body}>
            <View role="heading" aria-level={1} aria-label={t('AuthLayout.logo')} style={styles.logo}>
              <Image
                source={images.logo}
                // Without it the logo would be missing in the first frame, right after the splash screen has shown it.
                defaultSource={images.logo}
                resizeMode="contain"
                style={styles.picture}
              />
            </View>
            {children}
          </View>
        </View>
      </KeyboardAwareScrollView>
      <AppVersionLabel style={[styles.version, getPlatform() === 'ios' && styles.versionOnIos]} />
    </View>
  );
}

/** The main button of such a page. */
export const AuthButton = (props: ButtonProps) => (
  <Button labelType="h6" color="primary" {...props} style={styles.button} />
);

/**
 * `flexGrow` on both `content` and `container` stretches them to at least the height of the scroll
 * view, without which there would be no spare room to centre in. On iOS `versionOnIos` comes later
 * in the style array, so its 25 replaces the 10 on the right.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: kitTheme.colors.grey900 },
  content: { flexGrow: 1 },
  container: { flexGrow: 1, alignItems: 'center', justifyContent: 'center' },
  body: { width: '100%', maxWidth: 393, paddingHorizontal: spacing.xxl },
  logo: { alignSelf: 'center', width: '100%', maxWidth: 300, marginTop: 0, marginBottom: spacing.xxxl },
  picture: { height: 80 },
  button: { alignSelf: 'center', minWidth: 200, minHeight: 48 },
  version: { position: 'absolute', right: 10, bottom: 10 },
  versionOnIos: { right: 25 },
});
