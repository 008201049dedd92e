import { type RefObject, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ToldError } from '~/core/helpers/errors';
import { registerTokenRenewal } from '~/core/login';
import { showFailure } from '~/core/showFailure';
import type { IdentityProviderAuth } from '~/core/storedLogin';
import { useDialogFocus, useEscape } from '~/device/focus/dialogFocus';
import { type ReturnedVisit, takeReturned } from '~/device/signInWindow';
import { getGlobalT } from '~/i18n';
import { perSession } from '~/platform';
import { SsoWebView } from './SsoWebView';

const PATIENCE = 20_000;

interface Renewal {
  /** Counts the renewals. */
  id: number;
  email: string;
  /** The expired token. */
  token: string;
  returned?: ReturnedVisit;
  resolve: (tokens: IdentityProviderAuth) => void;
  reject: (failure: unknown) => void;
}

/** Whether the user has cancelled the provider's page. Then it stays out of their way until they press the sync button. */
const cancellation = perSession(() => ({ isCancelled: false }));

export const allowSignInPage = () => {
  cancellation().isCancelled = false;
};

/**
 * Renews the expired token of a remembered login. The provider's page is only shown if it needs input. A user who
 * ignores or cancels it can go on working. The next call to the cloud tries again, but doesn't show a cancelled page.
 */
export function TokenRenewal() {
  const [renewal, setRenewal] = useState<Renewal>();
  const [isShown, setShown] = useState(false);
  const ref = useRef<View>(null);
  useEffect(() => {
    let lastId = 0;
    let returned = takeReturned('renewal');
    // The app asks for a renewal as soon as it starts. Later this answer would be too old.
    const timer = setTimeout(forget, PATIENCE);
    function forget() {
      returned = undefined;
    }
    registerTokenRenewal(
      (email, token) =>
        new Promise((resolve, reject) => {
          setRenewal({ id: ++lastId, email, token, returned, resolve, reject });
          forget();
        }),
    );
    return () => clearTimeout(timer);
  }, []);
  if (!renewal) return null;
  const wasAsked = isShown || Boolean(renewal.returned);

  function close() {
    setRenewal(undefined);
    setShown(false);
  }
  function giveUp(failure: unknown) {
    close();
    renewal?.reject(failure);
  }
  function cancel() {
    if (wasAsked) cancellation().isCancelled = true;
    giveUp(new ToldError(getGlobalT()('appError:AuthenticationError.title')));
  }
  return (
    <View
      ref={ref}
      aria-hidden={!isShown}
      tabIndex={-1}
      style={isShown ? StyleSheet.absoluteFill : styles.hidden}
    >
      {isShown && <Shown layer={ref} onEscape={cancel} />}
      <SsoWebView
        // The next renewal can follow at once. It must not go on with the page of a cancelled one, which may be hidden by now.
        key={renewal.id}
        email={renewal.email}
        token={renewal.token}
        returned={renewal.returned}
        onAsk={() => (cancellation().isCancelled ? cancel() : setShown(true))}
        onSuccess={tokens => {
          close();
          renewal.resolve(tokens);
        }}
        onError={text => {
          if (wasAsked) showFailure(new ToldError(text));
          // Most providers also answer with an error if the user cancels there.
          cancel();
        }}
        onCancel={cancel}
        onUnreachable={giveUp}
      />
    </View>
  );
}

/** Keeps the app below out of reach, also for the keyboard and the back button. */
function Shown({ layer, onEscape }: { layer: RefObject<View | null>; onEscape: () => void }) {
  useDialogFocus(layer);
  useEscape(layer, onEscape);
  return null;
}

const styles = StyleSheet.create({
  hidden: { position: 'absolute', width: 0, height: 0, overflow: 'hidden' },
});
