import { useEffect, useEffectEvent, useState } from 'react';
import { AuthButton, AuthLayout } from '~/components/AuthLayout';
import { inTime } from '~/core/async';
import { storeDrafts } from '~/core/drafts';
import { logFailure } from '~/core/log';
import { type Expected, openSignIn, watchSignIn } from '~/device/signInWindow';
import { useTranslation } from '~/i18n';

/** How many seconds a device may take to store the drafts. */
const PATIENCE = 5;

interface SignInButtonProps {
  /** The identity provider's page. */
  address: string;
  expected: Expected;
  /** Called with the address to which the provider returns. */
  onReturn: (address: string) => void;
}

/** Opens the identity provider's page outside of the app. Browsers only allow that while the user presses something. */
export function SignInButton({ address, expected, onReturn }: SignInButtonProps) {
  const { t } = useTranslation('screens:Login');
  const [isReady, setReady] = useState(false);
  const hear = useEffectEvent(onReturn);
  useEffect(() => watchSignIn(address => hear(address)), []);
  // The page may have to leave the app for it, and Safari tells of that too late to store anything.
  useEffect(() => {
    inTime(PATIENCE, storeDrafts())
      .catch(cause => logFailure('Cannot store the drafts: ', cause))
      .then(() => setReady(true));
  }, []);
  return (
    <AuthLayout>
      <AuthButton label={t('submit')} loading={!isReady} onPress={() => openSignIn(address, expected)} />
    </AuthLayout>
  );
}
