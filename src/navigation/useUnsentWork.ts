import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import type { RootState } from '~/core/store';
import { guardUnsentWork } from '~/core/unsentWork';

/** Runs from each login on. Only then is it clear to the user why the browser should keep the app's data. */
export function useUnsentWork(): void {
  const email = useSelector(({ app }: RootState) => app.user.Email);
  useEffect(() => (email ? guardUnsentWork(email) : undefined), [email]);
}
