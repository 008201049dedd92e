import { useEffect, useEffectEvent, useState } from 'react';
import { AuthButton, AuthLayout } from '~/components/AuthLayout';
import { inTime } from '~/core/async';
import { storeDrafts } from '~/core/drafts';
import { logFailure } from '~/core/log';
import { askToLoseInput } from '~/core/questions';
import { countUnsaved, openUnasked } from '~/device/pageExit';
import { type BegunVisit, openSignIn, takeReturned, watchSignIn } from '~/device/signInWindow';
import { useTranslation } from '~/i18n';

/** How many seconds a device may take to store the drafts. */
const PATIENCE = 5;

interface SignInButtonProps {
  /** The identity provider's page. */
  address: string;
  visit: BegunVisit;
  /**
   * Called with the address to which the provider returns, and the nonce of the visit that this answers. If the app has started again
   * since, it may be an earlier visit.
   */
  onReturn: (address: string, nonce: string) => void;
}

/** Opens the identity provider's page outside of the app. Browsers only allow that while the user presses something. */
export function SignInButton({ address, visit, onReturn }: SignInButtonProps) {
  const { t } = useTranslation();
  /** How many forms are sure to get their input back if the page leaves. Undefined until they are stored. */
  const [kept, setKept] = useState<number>();
  const hear = useEffectEvent((heard?: string) => {
    const returned = takeReturned(visit.isRenewal ? 'renewal' : 'login', heard);
    const address = heard ?? returned?.address;
    if (address) onReturn(address, returned?.nonce ?? visit.nonce);
  });
  useEffect(() => {
    // After a start of the app, the answer may have come before this button.
    hear();
    return watchSignIn(address => hear(address));
  }, []);
  // The page may have to leave the app for it, and Safari tells of that too late to store anything.
  useEffect(() => {
    inTime(PATIENCE, storeDrafts())
      .catch(cause => logFailure('Cannot store the drafts: ', cause))
      .then(count => setKept(count ?? 0));
  }, []);

  async function open() {
    if (openSignIn(address, visit)) return;
    // An iPhone's browser doesn't ask before the page leaves.
    const isKept = countUnsaved() <= (kept ?? 0);
    if (isKept || (await askToLoseInput())) openUnasked(address);
  }
  return (
    <AuthLayout>
      <AuthButton label={t('screens:Login.submit')} loading={kept === undefined} onPress={open} />
    </AuthLayout>
  );
}
