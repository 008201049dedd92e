import { useTranslation } from '~/i18n';
import { Text } from '~/kit';
import type { ShownSection } from '~/models/smartForms/evaluate';

/** How many questions of a section or a form are answered. A form with scores counts them by evaluation type. */
export function Counts({
  of: { scores, required, optional },
}: {
  of: Omit<ShownSection, 'id' | 'title' | 'questions' | 'status'>;
}) {
  const { t } = useTranslation('screens');
  const scored = Object.entries(scores).map(
    ([type, { answered, total }]) => `${type && `${type}: `}${answered}/${total}`,
  );
  const texts = scored.length
    ? scored
    : [
        required.total > 0 && t('SmartForm.mandatory', required),
        optional.total > 0 && t('SmartForm.optional', optional),
      ].filter(Boolean);
  if (!texts.length) return null;
  return (
    <Text typography="caption" color="grey600">
      {texts.join('   ')}
    </Text>
  );
}
