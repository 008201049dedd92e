/*
 * Shows the login in two steps: first the username, then, once that is checked, the password.
 * `useLogin` holds the form and decides what a submit does, so both fields and the button call the
 * same `submit`. As soon as it supplies a `visit`, the identity provider's page takes the place of
 * the whole form. Apart from that, opening the screen starts a search for an app update.
 */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button, Row, Text } from '~/components';
import { AuthButton, AuthLayout } from '~/components/AuthLayout';
import { FormInputs } from '~/components/form';
import { setTestID, testIds } from '~/components/testIds';
import { isOnline } from '~/core/network';
import { ask } from '~/core/questions';
import { checkBundleUpdate } from '~/core/sync';
import { useTranslation } from '~/i18n';
import { SsoWebView } from './SsoWebView';
import { useLogin } from './useLogin';

const { Form, TextInput } = FormInputs;

export function LoginScreen() {
  const { t } = useTranslation('screens:Login');
  const { control, isBusy, isChecked, submit, editUsername, reset, visit } = useLogin();
  // Runs once per opening. The effect doesn't return the promise, since React expects a cleanup
  // function or nothing.
  useEffect(() => {
    offerUpdate().catch(() => undefined);
  }, []);

  // Resets only after the user has confirmed. Closing the question leaves everything as it is.
  async function askReset() {
    const confirm = { text: t('commons:confirm'), type: 'text', color: 'error' } as const;
    const close = { text: t('commons:close') };
    if (await ask(t('resetAlert.title'), t('resetAlert.subtitle'), confirm, close)) reset();
  }

  // This return must stay below the hooks, which React needs in the same order on each render.
  // `useLogin` belongs to this component, so its state outlives the form that is replaced here.
  if (visit) return <SsoWebView {...visit} />;
  // While `isBusy`, the fields are read-only and the reset is disabled, so the input can't change
  // under a running check.
  return (
    <AuthLayout {...setTestID(testIds.login.screen)}>
      <View {...setTestID(testIds.login.form)}>
        <Form control={control} name="username">
          <TextInput
            isLogin
            testId={testIds.login.fields.username}
            placeholder={t('username.placeholder')}
            keyboardType="email-address"
            autoCapitalize="none"
            autoComplete="username"
            readOnly={isBusy}
            onValueChanged={editUsername}
            onSubmitEditing={submit}
          />
        </Form>
        {isChecked && (
          <Form control={control} name="password">
            <TextInput
              isLogin
              testId={testIds.login.fields.password}
              placeholder={t('password.placeholder')}
              secureTextEntry
              autoFocus
              autoComplete="current-password"
              readOnly={isBusy}
              onSubmitEditing={submit}
            />
          </Form>
        )}
      </View>
      <Row justify="center" style={styles.reset}>
        <Text type="h7" color="grey500" align="center">
          {t('reset')}
        </Text>
        <Button
          {...setTestID(testIds.login.reset)}
          type="text"
          titleProps={{ color: isBusy ? 'grey700' : 'main' }}
          label={t('resetButton')}
          textStyle="none"
          disabled={isBusy}
          onPress={askReset}
        />
      </Row>
      <AuthButton
        // Each step has a button of its own, so a double press on the first one doesn't reach the second.
        key={String(isChecked)}
        {...setTestID(testIds.login.submit)}
        label={t(isChecked ? 'submit' : 'proceed')}
        loading={isBusy}
        onPress={submit}
      />
    </AuthLayout>
  );
}

/** Runs in the background. A failure isn't shown. */
const offerUpdate = async () => {
  // Without a connection the update check is skipped. If either call fails, the effect that
  // started this swallows the error.
  if (await isOnline()) await checkBundleUpdate(true);
};

const styles = StyleSheet.create({
  reset: { flexWrap: 'wrap', marginVertical: 20 },
});
