/*
 * Shows one listed checklist as a card with its progress, highlighted while its form is the open
 * route.
 */
import { useNavigationState } from '@react-navigation/native';
import { Card } from '~/components';
import { isSame } from '~/core/helpers/isSame';
import type { ChecklistOwner } from '~/models/checklists/joinAnswers';
import type { ListedChecklist } from '~/models/checklists/listed';
import { ERoute } from '~/schema';
import { ChecklistProgress } from '../ChecklistProgress';

/** A checklist in a list, with its progress. */
export function ChecklistCard({ entry, onPress }: { entry: ListedChecklist; onPress: () => void }) {
  const { owner, checklist, answers } = entry;
  // The checklist's id alone wouldn't do, since two tasks can have the same checklist; the whole
  // owner is compared. A route without an owner gives an empty object here. The selector returns a
  // boolean, so the card isn't drawn again for navigation that doesn't change it.
  const isOpen = useNavigationState(({ routes, index }) => {
    const { name, params } = routes[index] ?? {};
    const opened = (params as { owner?: ChecklistOwner } | undefined)?.owner;
    return name === ERoute.CHECKLIST_FORM && isSame({ ...opened }, { ...owner });
  });
  return (
    <Card
      type="navigation"
      title={checklist.title}
      titleProps={wrapping}
      icon="rule"
      iconColor="grey700"
      dir="column"
      focused={isOpen}
      onPress={onPress}
    >
      <ChecklistProgress checklist={checklist} answers={answers} />
    </Card>
  );
}

const wrapping = { numberOfLines: 2 };
