import { useEffect, useEffectEvent, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { Text } from '~/components';
import { Spinner } from '~/components/Spinner';
import { theme } from '~/components/theme';
import type { IdentityProviderAuth } from '~/core/storedLogin';
import { endSignIn, needsWindow, type ReturnedVisit } from '~/device/signInWindow';
import { WebView } from '~/device/WebView';
import { useTranslation } from '~/i18n';
import { SignInButton } from './SignInButton';
import {
  getSignInAddress,
  type Prompt,
  prepareVisit,
  reachProvider,
  readOutcome,
  type Visit,
} from './singleSignOn';

/** How many milliseconds a renewal waits for the provider, and for its answer once the hidden frame has loaded something. */
const PATIENCE = { provider: 20_000, answer: 5000 };

interface SsoWebViewProps {
  email: string;
  /**
   * The expired token of a remembered login. It is renewed without showing the page, if the provider still knows the
   * user.
   */
  token?: string;
  /** Set if the app has started again during this visit. Then it only has to be finished. */
  returned?: ReturnedVisit;
  /** Called when the page needs input by the user, so that it can be shown. */
  onAsk?: () => void;
  onSuccess: (tokens: IdentityProviderAuth) => void;
  /** Called when the provider refuses the login, or when its answer can't be trusted. */
  onError: (text: string) => void;
  onCancel: () => void;
  /** Called when the provider can't be reached. */
  onUnreachable: (failure: unknown) => void;
}

/** The identity provider's sign-in page. */
export function SsoWebView({ email, token, returned, ...on }: SsoWebViewProps) {
  const { t } = useTranslation();
  const [visit, setVisit] = useState<Visit>();
  const [prompt, setPrompt] = useState<Prompt>(token ? 'none' : 'login');
  /** Set once the frame has loaded something. */
  const [loaded, setLoaded] = useState<Visit>();
  // biome-ignore lint/correctness/useExhaustiveDependencies: one visit each time the page opens
  useEffect(() => {
    let isOpen = true;
    prepareVisit(email, token, returned?.nonce).then(
      async prepared => {
        if (!isOpen) return;
        if (!prepared) return on.onCancel();
        if (returned) await follow(returned.address, prepared);
        setVisit(prepared);
      },
      failure => isOpen && on.onUnreachable(failure),
    );
    return () => {
      isOpen = false;
      endSignIn();
    };
  }, []);

  const askUser = useEffectEvent(ask);
  const giveUp = useEffectEvent(on.onUnreachable);
  useEffect(() => {
    if (prompt !== 'none') return;
    let isSilent = true;
    const fail = (failure: unknown) => isSilent && giveUp(failure);
    const noAnswer = new Error('The identity provider has not answered.');
    const timers = [setTimeout(() => fail(noAnswer), PATIENCE.provider)];
    // Some providers show their login page in the hidden frame, in place of answering that they need the user. Those in the app's own
    // origin don't. If the connection is lost, the frame also loads something: the browser's error page. Then the user must not be
    // asked in vain.
    const askIfReached = (visit: Visit) => reachProvider(visit).then(() => isSilent && askUser(visit), fail);
    if (loaded && needsWindow(getSignInAddress(loaded, prompt)))
      timers.push(setTimeout(() => askIfReached(loaded), PATIENCE.answer));
    return () => {
      isSilent = false;
      for (const timer of timers) clearTimeout(timer);
    };
  }, [prompt, loaded]);

  async function follow(address: string, visit: Visit) {
    const outcome = await readOutcome(address, visit);
    if (!outcome) return;
    if (outcome === 'cancelled') return on.onCancel();
    if ('tokens' in outcome) return on.onSuccess(outcome.tokens);
    if (prompt === 'login' || !outcome.needsPage) return on.onError(outcome.error);
    ask(visit);
  }

  /** Shows the page, or the button that opens it. */
  function ask(visit: Visit) {
    // In a window the provider may still know the user.
    const isKnown = prompt === 'none' && !returned && needsWindow(getSignInAddress(visit, prompt));
    setPrompt(isKnown ? undefined : 'login');
    on.onAsk?.();
  }

  const address = visit && getSignInAddress(visit, prompt);
  if (address && prompt !== 'none' && needsWindow(address))
    return (
      <SafeAreaView style={styles.page}>
        <SignInButton
          address={address}
          visit={visit}
          onReturn={(address, nonce) => follow(address, { ...visit, nonce })}
        />
        <SsoCancelBar onPress={on.onCancel} />
      </SafeAreaView>
    );
  return (
    <SafeAreaView role="main" style={styles.page}>
      {address ? (
        <View style={styles.frame}>
          <WebView
            address={address}
            label={t('screens:Login.submit')}
            onNavigate={address => follow(address, visit)}
            onLoad={() => setLoaded(visit)}
          />
        </View>
      ) : (
        <Spinner size="large" style={styles.frame} />
      )}
      <SsoCancelBar onPress={on.onCancel} />
    </SafeAreaView>
  );
}

function SsoCancelBar({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  return (
    <Pressable role="button" onPress={onPress} style={styles.cancel}>
      <Text color="grey700">{t('commons:cancel')}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: theme.colors.primary },
  frame: { flex: 1 },
  cancel: {
    alignItems: 'center',
    justifyContent: 'center',
    height: 60,
    borderTopWidth: 1,
    borderColor: theme.colors.grey300,
    backgroundColor: theme.colors.white,
  },
});
