import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { registerTokenRenewal } from '~/core/login';
import { showFailure } from '~/core/showFailure';
import type { IdentityProviderAuth } from '~/core/storedLogin';
import { SsoWebView } from './SsoWebView';

const PATIENCE = 20_000;

interface Renewal {
  email: string;
  /** The expired token. */
  token: string;
  resolve: (tokens: IdentityProviderAuth) => void;
  reject: (failure: unknown) => void;
}

/**
 * Renews the expired token of a remembered login. The provider's page is only shown if it needs input. A user who
 * ignores or cancels it can go on working; the next sync tries again.
 */
export function TokenRenewal() {
  const [renewal, setRenewal] = useState<Renewal>();
  const [isShown, setShown] = useState(false);
  useEffect(
    () =>
      registerTokenRenewal(
        (email, token) => new Promise((resolve, reject) => setRenewal({ email, token, resolve, reject })),
      ),
    [],
  );
  useEffect(() => {
    if (!renewal || isShown) return;
    const timer = setTimeout(() => {
      setRenewal(undefined);
      renewal.reject(new Error('The identity provider has not answered.'));
    }, PATIENCE);
    return () => clearTimeout(timer);
  }, [renewal, isShown]);
  if (!renewal) return null;

  function close() {
    setRenewal(undefined);
    setShown(false);
  }
  function giveUp(failure: unknown) {
    close();
    renewal?.reject(failure);
  }
  return (
    <View aria-hidden={!isShown} style={isShown ? StyleSheet.absoluteFill : styles.hidden}>
      <SsoWebView
        email={renewal.email}
        token={renewal.token}
        onAsk={() => setShown(true)}
        onSuccess={tokens => {
          close();
          renewal.resolve(tokens);
        }}
        onError={text => {
          if (isShown) showFailure(new Error(text));
          giveUp(new Error(text));
        }}
        onCancel={() => giveUp(new Error('The user has not signed in.'))}
        onUnreachable={giveUp}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  hidden: { position: 'absolute', width: 0, height: 0, overflow: 'hidden' },
});
