/*
 * Shows the typographies and colours of the kit and of the app, each with the name that code uses
 * for it. The names are read from the theme objects, so an entry added to a theme appears here by
 * itself.
 */
import { Text as AppText } from '~/components';
import { type TextType, type ThemeColor, theme } from '~/components/theme';
import { createStylesheet, Text, View } from '~/kit';
import { type ColorName, kitTheme, type TypographyName } from '~/kit/theme';
import { Example } from '../Example';

/**
 * Object.keys answers plain strings, which can't be used to look up a typed theme. The casts are
 * right as long as the keys come from the same object that the type describes.
 */
export default () => (
  <>
    <Example of="Kit">
      {(Object.keys(kitTheme.typography) as TypographyName[]).map(name => (
        <Text key={name} typography={name}>
          {name} Wartung der Heizungsanlage
        </Text>
      ))}
      <Text type="hyperlink">A hyperlink</Text>
    </Example>
    <Example of="App">
      {(Object.keys(theme.typography) as TextType[]).map(name => (
        <AppText key={name} type={name}>
          {name} Wartung der Heizungsanlage
        </AppText>
      ))}
      <AppText link="https://example.com">A link</AppText>
    </Example>
    <Example of="Colours of the kit" inRow>
      {(Object.keys(kitTheme.colors) as ColorName[]).map(name => (
        <Swatch key={name} name={name} color={kitTheme.colors[name]} />
      ))}
    </Example>
    <Example of="Colours of the app" inRow>
      {(Object.keys(theme.colors) as ThemeColor[]).map(name => (
        <Swatch key={name} name={name} color={theme.colors[name]} />
      ))}
    </Example>
  </>
);

/**
 * A constant that is declared after the component using it. That works because it is read on
 * rendering, when the whole module has been run; the same goes for the styles below.
 */
const Swatch = ({ name, color }: { name: string; color: string }) => (
  <View style={styles.swatch}>
    <View style={[styles.color, { backgroundColor: color }]} />
    <Text typography="caption">{name}</Text>
  </View>
);

/**
 * The grey border gives a swatch an outline, without which a white one couldn't be told from a
 * white ground.
 */
const styles = createStylesheet(({ colors, spacing }) => ({
  swatch: { width: 96, gap: spacing.xs },
  color: { height: 32, borderWidth: 1, borderColor: colors.grey300, borderRadius: 4 },
}));
