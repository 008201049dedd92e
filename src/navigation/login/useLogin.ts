import { useEffect, useEffectEvent, useState } from 'react';
import { schemaBuilder, useForm } from '~/components/form';
import { Api } from '~/core/api';
import { ToldError } from '~/core/helpers/errors';
import { isRefusal } from '~/core/integration';
import { logIn, toLogin } from '~/core/login';
import { endProviderSession } from '~/core/providerSession';
import { showFailure } from '~/core/showFailure';
import { forgetCredentials, getUserContext, type IdentityProviderAuth } from '~/core/storedLogin';
import { forgetSynced } from '~/core/sync/synced';
import { type ReturnedVisit, takeReturned, watchSignIn } from '~/device/signInWindow';
import { getGlobalT } from '~/i18n';
import { checkUser } from './checkUser';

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

/** The steps of the login: first the address, then the password or the identity provider's page. */
export function useLogin() {
  /** The remembered address, or the one that the server has checked, in lower case. */
  const [email, setEmail] = useState('');
  const [isChecked, setChecked] = useState(false);
  /** Set while the identity provider's page is open. The address is as the user has typed it. */
  const [visitor, setVisitor] = useState<{ email: string; returned?: ReturnedVisit }>();
  const [isBusy, setBusy] = useState(true);
  const { control, handleSubmit, resetField, setValue } = useForm({
    schema,
    defaultValues: { username: '', password: '' },
    context: { isChecked },
  });

  async function run(step: () => Promise<unknown>) {
    setVisitor(undefined);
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
    setVisitor(undefined);
    setChecked(false);
    resetField('password');
    await forgetCredentials();
  }

  async function proceed(username: string, password: string) {
    const email = username.toLowerCase();
    if (isChecked) return logIn({ email, password });
    const usesProvider = await checkUser(email);
    setEmail(email);
    if (usesProvider) setVisitor({ email: username });
    else setChecked(true);
  }

  function fillIn(email: string) {
    setEmail(email.toLowerCase());
    setValue('username', email);
  }
  async function offerAddress() {
    const { email } = await getUserContext();
    if (email) fillIn(email);
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the screen opens
  useEffect(() => void run(offerAddress), []);

  /** Goes on with a visit to the identity provider's page during which the app has started again. */
  const resumeVisit = useEffectEvent((address?: string) => {
    const returned = takeReturned('login', address);
    if (!returned) return;
    fillIn(returned.email);
    setVisitor({ email: returned.email, returned });
  });
  const isFree = !isBusy && !visitor;
  useEffect(() => {
    if (!isFree) return;
    resumeVisit();
    return watchSignIn(address => resumeVisit(address));
  }, [isFree]);

  return {
    control,
    isBusy,
    isChecked,

    submit: handleSubmit(({ username, password }) => isBusy || run(() => proceed(username, password))),

    /** After a change of the address the login starts again with the first step. */
    editUsername(username: string) {
      if (!email || username.trim().toLowerCase() === email) return;
      setEmail('');
      startOver();
    },

    reset: () =>
      run(async () => {
        await forgetSynced();
        await Api.clearApplication();
      }),

    /** The properties of the identity provider's page while it is open. */
    visit: visitor && {
      ...visitor,
      onSuccess: (identityProviderAuth: IdentityProviderAuth) =>
        run(() =>
          logIn(toLogin(visitor.email, identityProviderAuth)).catch(failure => {
            endProviderSession(identityProviderAuth);
            throw failure;
          }),
        ),
      async onError(text: string) {
        await startOver();
        showFailure(new ToldError(text));
      },
      onCancel: startOver,
      onUnreachable: (failure: unknown) => run(() => Promise.reject(failure)),
    },
  };
}
