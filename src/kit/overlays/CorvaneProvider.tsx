import { type ComponentType, type ReactNode, useEffect } from 'react';
import { ignoreHeldKeys } from '~/device/doublePress';
import { walkByArrows } from '~/device/focus/listFocus';
import { watchLostFocus } from '~/device/focus/lostFocus';
import { watchKeyboard } from '~/device/keyboard';
import { pressLinksByKey } from '~/device/linkKeys';
import { fadeLongLists } from '~/device/longLists';
import { setPageLanguage } from '~/device/look';
import { watchPresses } from '~/device/presses';
import { ignoreScannerKeys } from '~/device/scannerKeys';
import { PortalHost } from '~/headless/overlays/Portal';
import { getLanguage, useTranslation } from '~/i18n';
import { Alert } from './Alert';
import { BusyCover } from './BusyCover';
import { Toast } from './Toast';

/** The kit's root: overlays, alerts and toasts show over its children. */
export function CorvaneProvider({ children }: { children?: ReactNode }) {
  useTranslation();
  const language = getLanguage();
  useEffect(() => setPageLanguage(language), [language]);
  useEffect(walkByArrows, []);
  // Before keys press anything.
  useEffect(ignoreScannerKeys, []);
  useEffect(ignoreHeldKeys, []);
  useEffect(watchPresses, []);
  useEffect(watchKeyboard, []);
  useEffect(watchLostFocus, []);
  useEffect(pressLinksByKey, []);
  useEffect(fadeLongLists, []);
  return (
    <PortalHost>
      {children}
      <Alert />
      <Toast />
      <BusyCover />
    </PortalHost>
  );
}

/** Gives a component a portal host of its own, so that its overlays cover it and not the whole screen. */
export const withActionSheet =
  <Props extends object>(Component: ComponentType<Props>) =>
  (props: Props) => (
    <PortalHost>
      <Component {...props} />
    </PortalHost>
  );
