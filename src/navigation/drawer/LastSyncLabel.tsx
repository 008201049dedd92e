/*
 * Shows the last sync as a relative time while it is less than two days old, and as a date from
 * exactly 48 hours on.
 */
import { Text } from '~/components';
import { dateTime } from '~/core/dateTime';
import { useNow } from '~/hooks/useNow';
import { useTranslation } from '~/i18n';

/**
 * In milliseconds, like `syncDate`: 172,800,000.
 */
const TWO_DAYS = 2 * 24 * 3_600_000;

/** Tells how long ago the last sync was. */
export function LastSyncLabel({ syncDate }: { syncDate: number }) {
  const { t } = useTranslation('components');
  const isRecent = useNow(60_000) - syncDate < TWO_DAYS;
  const date = dateTime(syncDate);
  return (
    <Text type="caption" color="green50">
      {t('Drawer.updated', { relative: isRecent ? date.fromNow() : date.toDateFormat() })}
    </Text>
  );
}
