/*
 * Keeps a list of the tasks that block the screen and shows a spinner over everything while it has
 * entries. Other code adds to the list through the registered `coverScreen`.
 */
import { registerDialogs } from '~/core/dialogs';
import { afterMoment } from '~/headless/afterMoment';
import { createHosts, useHost } from '~/headless/overlays/hosts';
import { Overlay } from '~/headless/overlays/Overlay';
import { useTranslation } from '~/i18n';
import { ActivityIndicator } from '../primitives/ActivityIndicator';
import { createStylesheet, hexToRGBA } from '../theme';

/**
 * Adds each task to those already there, so tasks that overlap share one cover, which stays until
 * the list is empty.
 */
const hosts = createHosts<object>((open, next) => [...open, next]);

/** Covers the whole screen while the device works on something without which the user must not go on. */
export function BusyCover() {
  const { t } = useTranslation('commons');
  const [open] = useHost(hosts);
  if (!open.length) return null;
  return (
    <Overlay label={t('loading')} style={styles.cover}>
      <ActivityIndicator size="large" />
    </Overlay>
  );
}

// Each call makes an object of its own, so entries stay distinct although they carry nothing. The
// caller gets whatever `show` returns.
registerDialogs({ coverScreen: () => hosts.show({}) });

const styles = createStylesheet(() => ({
  cover: {
    alignItems: 'center',
    justifyContent: 'center',
    ...afterMoment({ backgroundColor: hexToRGBA('white', 70) }),
  },
}));
