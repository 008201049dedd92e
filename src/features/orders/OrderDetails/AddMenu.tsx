import { shallowEqual, useSelector } from 'react-redux';
import { FloatButton } from '~/components';
import type { RootState } from '~/core/store';
import { useNavigation } from '~/routing/useNavigation';
import { additions } from '../rules/places';

/** The plus button of an order at work; there is none while nothing can be added. */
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
