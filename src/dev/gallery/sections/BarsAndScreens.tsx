/*
 * Shows what frames a screen: the kit's container with a floating button and footer, and the app's
 * footer for a form, an order and a dialog. Each stands in a box of fixed height, or in a plain
 * one for the dialog. The elements and styles used by the default export are declared below it,
 * which works because they are read only when it renders, after the module has loaded.
 */
import type { ReactNode } from 'react';
import { FloatButton } from '~/components';
import { ActionFooter } from '~/components/ActionFooter';
import { Button, createStylesheet, FabButton, ScreenContainer, Text, useScreen, View } from '~/kit';
import { Example } from '../Example';

const press = () => undefined;
/**
 * The const assertion keeps the icon names as literals instead of plain strings. It also makes the
 * list readonly, so the footer gets a copy.
 */
const actions = [
  { label: 'Unterbrechen', value: 'pause', icon: 'pause' },
  { label: 'Teilweise abschließen', value: 'partly', icon: 'check' },
  { label: 'Abschließen', value: 'finish', icon: 'check-all' },
] as const;

export default () => (
  <>
    <Example of="Kit: a screen's frame with its floating button and footer">
      <View style={styles.screen}>
        <ScreenContainer layout={{ fab, footer }}>
          <FramedScreen />
        </ScreenContainer>
      </View>
    </Example>
    <Example of="App: footer of a form">
      <Screen>
        <ActionFooter onSubmit={press} onCancel={press} onDelete={press} cancelLabel="Abbrechen" />
      </Screen>
    </Example>
    <Example of="App: footer of an order, with its actions, and a dial">
      <Screen>
        <View style={styles.page}>
          <FloatButton
            dir="up"
            data={[
              { label: 'commons:comment', icon: 'comment', onPress: press },
              { label: 'commons:createTicket', icon: 'ticket', onPress: press },
            ]}
          />
        </View>
        <ActionFooter actions={[...actions]} onSubmit={press} submitLabel="Status ändern" onAction={press} />
      </Screen>
    </Example>
    <Example of="App: footer in a dialog">
      <View style={styles.dialog}>
        <ActionFooter isModal onSubmit={press} onCancel={press} onDelete={press} submitIcon="check" />
      </View>
    </Example>
  </>
);

/**
 * Handed to the container through its layout, not as a child. Whether it shows is up to the screen
 * inside.
 */
const fab = (
  <FabButton>
    <FabButton.Group icon="pencil">Edit</FabButton.Group>
    <FabButton.Group icon="camera">Take a picture</FabButton.Group>
  </FabButton>
);
const footer = (
  <>
    <Button>Cancel</Button>
    <Button type="contained">Save</Button>
  </>
);

/**
 * A component of its own, so that useScreen is called below the ScreenContainer it controls. It
 * starts with both the button and the footer visible, and its own button turns just the footer off
 * and on.
 */
function FramedScreen() {
  const { isFooterVisible, setFooterVisible } = useScreen({ showFab: true, showFooter: true });
  return <Button onPress={() => setFooterVisible(!isFooterVisible)}>Footer on and off</Button>;
}

/**
 * Puts a line of text above its children. In the example with the dial, the page between text and
 * footer takes up the height that is left.
 */
const Screen = ({ children }: { children: ReactNode }) => (
  <View style={styles.screen}>
    <Text typography="body2" style={styles.text}>
      A screen
    </Text>
    {children}
  </View>
);

/**
 * The height gives "page" something to fill with flex: 1, and the hidden overflow cuts off
 * whatever would reach beyond the frame into the next example.
 */
const styles = createStylesheet(({ colors, spacing }) => ({
  screen: {
    height: 360,
    overflow: 'hidden',
    borderWidth: 1,
    borderColor: colors.grey300,
    backgroundColor: colors.grey50,
  },
  text: { padding: spacing.xl },
  page: { flex: 1 },
  dialog: { backgroundColor: colors.white },
}));
