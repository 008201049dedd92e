/*
 * Joins a save button and a toggle in one frame, with a menu below that holds the submit button.
 * The caller decides what is possible by passing or leaving out the two handlers, and reports
 * running work through `isBusy`. The only state kept here is whether the menu is open.
 */
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { afterMoment } from '~/headless/afterMoment';
import { useTranslation } from '~/i18n';
import { ActivityIndicator, Button, createStylesheet, Icon, Pressable } from '~/kit';
import { DropDown } from './DropDown';

interface Props {
  /** Undefined while there is nothing to save. */
  onSave?: () => void;
  /** Undefined while something is missing. */
  onSubmit?: () => void;
  isBusy: boolean;
}

/** Saves a form. Its menu submits it, which can't be undone. */
export function SaveSubmitMenuButton({ onSave, onSubmit, isBusy }: Props) {
  const { t } = useTranslation();
  const [isOpen, setOpen] = useState(false);
  // Anchors the menu to the whole frame and not just to the toggle, so it gets the width of both
  // buttons together.
  const frame = useRef<View>(null);
  // The toggle still works while the form is busy or incomplete. The menu can then be opened, but
  // its button is disabled.
  return (
    <View ref={frame} style={styles.frame}>
      <Button disabled={!onSave || isBusy} onPress={onSave} style={styles.save}>
        {t('commons:save')}
      </Button>
      <Pressable
        aria-label={t('commons:more')}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onPress={() => setOpen(!isOpen)}
        style={styles.toggle}
      >
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} color="primary" style={isBusy && styles.faded} />
        {isBusy && <ActivityIndicator size={20} style={styles.spinner} />}
      </Pressable>
      <DropDown anchorRef={frame} isOpen={isOpen} onClose={() => setOpen(false)} style={styles.menu}>
        <Button
          type="contained"
          disabled={!onSubmit || isBusy}
          onPress={() => {
            // Closes the menu before the work starts, as nothing here waits for `onSubmit` to
            // finish.
            setOpen(false);
            onSubmit?.();
          }}
          style={styles.submit}
        >
          {t('screens:SmartForm.submit')}
        </Button>
      </DropDown>
    </View>
  );
}

/**
 * With its borders the frame is at least 80 + 46 + 2 = 128 wide and 46 + 2 = 48 high, the same
 * height as the submit button's minimum. The spinner is positioned absolutely, so it takes no room
 * and the toggle keeps its size.
 */
const styles = createStylesheet(({ colors, spacing }) => ({
  frame: {
    flexDirection: 'row',
    alignItems: 'center',
    borderWidth: 1,
    borderRadius: 4,
    borderColor: colors.primary,
  },
  save: { minWidth: 80, minHeight: 46, paddingHorizontal: spacing.lg },
  toggle: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 46,
    height: 46,
    borderLeftWidth: 1,
    borderColor: colors.grey300,
  },
  /** In the middle, in place of the icon. */
  spinner: { position: 'absolute' },
  faded: afterMoment({ opacity: 0 }),
  menu: { marginTop: spacing.s, borderRadius: 4 },
  submit: { minHeight: 48 },
}));
