import { useEffect, useState } from 'react';
import { schemaBuilder, useForm } from '~/components/form';
import { Api } from '~/core/api';
import { showFailure } from '~/core/showFailure';
import { forgetCredentials, getUserContext, type IdentityProviderAuth, type Login } from '~/core/storedLogin';
import { getGlobalT } from '~/i18n';
import { checkUser, isRefusal, openApp, performLogin } from './performLogin';

const schema = schemaBuilder.object({
  username: schemaBuilder
    .string()
    .trim()
    .email()
    .required(() => getGlobalT()('screens:Login.username.error')),
  password: schemaBuilder
    .string()
    .defined()
    .when('$isChecked', ([isChecked], password) =>
      isChecked ? password.required(() => getGlobalT()('screens:Login.password.error')) : password,
    ),
});

/** A visit to the identity provider's page, for a new login or one that the device remembers. */
interface ProviderVisit {
  email: string;
  remembered?: Login;
}

/**
 * The login in its steps: first the address, then the password or the identity provider's page. One that the device
 * remembers runs by itself.
 */
export function useLogin() {
  /** The address that the device remembers or the server has checked, in lower case. */
  const [email, setEmail] = useState('');
  const [isChecked, setChecked] = useState(false);
  const [visit, setVisit] = useState<ProviderVisit>();
  const [isBusy, setBusy] = useState(true);
  const { control, handleSubmit, resetField, setValue } = useForm({
    schema,
    defaultValues: { username: '', password: '' },
    context: { isChecked },
  });

  async function run(step: () => Promise<unknown>) {
    setVisit(undefined);
    setBusy(true);
    try {
      await step();
    } catch (failure) {
      if (isRefusal(failure)) await startOver();
      showFailure(failure);
    }
    setBusy(false);
  }

  async function startOver() {
    setVisit(undefined);
    setChecked(false);
    resetField('password');
    await forgetCredentials();
  }

  async function proceed(username: string, password: string) {
    const email = username.toLowerCase();
    if (isChecked) return performLogin({ email, password }, false);
    const usesProvider = await checkUser(email);
    setEmail(email);
    if (usesProvider) setVisit({ email: username });
    else setChecked(true);
  }

  async function resume() {
    const { email, password, identityProviderAuth } = await getUserContext();
    if (!email) return;
    setEmail(email);
    setValue('username', email);
    const credential = identityProviderAuth?.id_token || password;
    if (!credential) return;
    const remembered = { email, password: credential, identityProviderAuth };
    const isExpired = identityProviderAuth?.id_token && identityProviderAuth.expires_in < Date.now();
    if (isExpired) setVisit({ email, remembered });
    else await performLogin(remembered, true);
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the screen opens
  useEffect(() => void run(resume), []);

  return {
    control,
    isBusy,
    isChecked,

    submit: handleSubmit(({ username, password }) => isBusy || run(() => proceed(username, password))),

    /** Another address begins with the first step. */
    editUsername(username: string) {
      if (!email || username.trim().toLowerCase() === email) return;
      setEmail('');
      startOver();
    },

    reset: () => run(Api.clearApplication),

    /** For the identity provider's page, while it is open. */
    visit: visit && {
      email: visit.email,
      token: visit.remembered?.identityProviderAuth?.id_token,
      incognito: !visit.remembered,
      onSuccess: (identityProviderAuth: IdentityProviderAuth) =>
        run(() => {
          const login = { email: visit.email.toLowerCase(), password: identityProviderAuth.id_token };
          return performLogin({ ...login, identityProviderAuth }, Boolean(visit.remembered));
        }),
      async onError(text: string) {
        await startOver();
        showFailure(new Error(text));
      },
      onCancel: startOver,
      onUnreachable: (failure: unknown) =>
        run(async () => {
          if (!visit.remembered) throw failure;
          await openApp(visit.remembered);
        }),
    },
  };
}
