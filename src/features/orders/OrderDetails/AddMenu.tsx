import { shallowEqual, useSelector } from 'react-redux';
import { FloatButton } from '~/components';
import type { RootState } from '~/core/store';
import { useNavigation } from '~/routing/useNavigation';
import { additions } from '../rules/places';

/** The plus button with everything that the user can add to the order. Hidden if there is nothing to add. */
export function AddMenu() {
  const navigation = useNavigation();
  const offered = useSelector(
    (state: RootState) => additions.get().filter(({ isOffered }) => isOffered(state)),
    shallowEqual,
  );
  return (
    <FloatButton
      data={offered.map(({ icon, label, open }) => ({ icon, label, onPress: () => open(navigation) }))}
    />
  );
}
