import { useEffect, useState } from 'react';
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
import { getSignInAddress, type Prompt, prepareVisit, readOutcome, type Visit } from './singleSignOn';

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

  async function follow(address: string, visit: Visit) {
    const outcome = await readOutcome(address, visit);
    if (!outcome) return;
    if (outcome === 'cancelled') return on.onCancel();
    if ('tokens' in outcome) return on.onSuccess(outcome.tokens);
    if (prompt === 'login' || !outcome.needsPage) return on.onError(outcome.error);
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
