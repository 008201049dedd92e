import { useEffect, useState } from 'react';
import { logFailure } from '~/core/log';
import { resumeLogin } from '~/core/login';
import { showFailure } from '~/core/showFailure';
import { waitForPersistor } from '~/core/store';
import { tellDeletion } from '~/core/unsentWork';
import { closeSplash } from '~/device/splash';

/**
 * Opens the app for the remembered user. Answers false until this is finished; meanwhile the splash screen is shown.
 */
export function useStart(): boolean {
  const [isStarted, setStarted] = useState(false);
  useEffect(() => {
    waitForPersistor()
      .then(resumeLogin)
      .catch(failure => {
        logFailure('Cannot resume the login: ', failure);
        // The user has to log in again.
        showFailure(failure);
      })
      .then(() => setStarted(true));
  }, []);
  useEffect(() => {
    if (!isStarted) return;
    closeSplash();
    tellDeletion();
  }, [isStarted]);
  return isStarted;
}
