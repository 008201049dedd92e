import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import type { RootState } from '~/core/store';
import { guardUnsentWork, tellDamage } from '~/core/unsentWork';

/** Runs from each login on. Only then is it clear to the user why the browser should keep the app's data. */
export function useUnsentWork(): void {
  const email = useSelector(({ app }: RootState) => app.user.Email);
  useEffect(() => {
    if (!email) return;
    tellDamage(email);
    return guardUnsentWork(email);
  }, [email]);
}
