import { useEffect, useState } from 'react';
import { type Position, watchPosition } from '~/device/position';
import { usePermissions } from '../usePermissions';

/**
 * Where the device is, once the user has allowed the app to know. `first` is where it was then. With `isQuiet` no dialog
 * explains a refusal.
 */
export function usePosition(isQuiet = false) {
  const { check } = usePermissions({ android: 'location', ios: 'location' });
  const [isAllowed, setAllowed] = useState<boolean>();
  const [positions, setPositions] = useState<{ first?: Position; position?: Position }>({});
  useEffect(() => {
    check(isQuiet).then(setAllowed);
  }, [check, isQuiet]);
  useEffect(() => {
    if (!isAllowed) return;
    return watchPosition(position => setPositions(({ first = position }) => ({ first, position })));
  }, [isAllowed]);
  return { ...positions, isRefused: isAllowed === false };
}
