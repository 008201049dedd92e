import { StyleSheet } from 'react-native';
import { useSelector } from 'react-redux';
import { Row } from '~/components';
import { RaiseRequestButton } from '~/components/RaiseRequestButton';
import type { RootState } from '~/core/store';
import type { ChecklistQuestion } from '~/models/checklists/document';
import { type ChecklistAnswers, getSeverities } from '~/models/checklists/rules';
import { selectSettings } from '~/models/settings/workOrderSettings';
import { toStagingKey } from '~/models/tickets/staging';

export interface RequestOwner {
  /** The requests are staged under this owner, until its answers are stored. */
  owner: string;
  assetId?: string;
}

interface QuestionRequestProps extends RequestOwner {
  question: ChecklistQuestion;
  answer?: ChecklistAnswers[string];
}

/** Offers a request after an answer for which the settings want one. */
export function QuestionRequest({ question, answer, owner, assetId }: QuestionRequestProps) {
  const severities = getSeverities(question, answer);
  const isOffered = useSelector((state: RootState) => {
    const details = selectSettings(state, 'Checklist')?.TicketDetails ?? [];
    return details.some(
      ({ Key, HasTicketCreation }) => HasTicketCreation && severities.some(severity => severity === Key),
    );
  });
  if (!isOffered) return null;
  return (
    <Row style={styles.row}>
      <RaiseRequestButton
        stagingKey={toStagingKey(owner, question.answerId)}
        assetId={assetId}
        title={question.title}
      />
    </Row>
  );
}

/** The room around the button ends where the answer begins. */
const styles = StyleSheet.create({ row: { zIndex: -1 } });
