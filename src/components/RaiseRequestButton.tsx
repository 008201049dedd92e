import { useSelector } from 'react-redux';
import { useRequestParams } from '~/components/useRequestParams';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectStagedTicket } from '~/models/tickets/ticket';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { Button } from './Button';

interface RaiseRequestButtonProps {
  /** See `toStagingKey`. */
  stagingKey: string;
  /** What is broken. By default the asset of the open order. */
  assetId?: string;
  /** The title with which the request starts. */
  title?: string;
}

/**
 * Raises a request for an answer or a reading, or opens the one that was raised. It is stored together with the answer.
 */
export function RaiseRequestButton({ stagingKey, assetId, title }: RaiseRequestButtonProps) {
  const { t } = useTranslation('screens');
  const { navigate } = useNavigation();
  const place = useRequestParams(assetId);
  const isRaised = useSelector((state: RootState) => Boolean(selectStagedTicket(state, stagingKey)));
  return (
    <Button
      type="text"
      icon="plus"
      color={isRaised ? 'grey700' : 'red500'}
      label={t('Checklist.createTicket')}
      onPress={() =>
        navigate(ERoute.TICKET, {
          ...place,
          title,
          id: stagingKey,
          isTicketStaged: true,
          fullscreen: true,
          creationType: 'IsFollowOn',
        })
      }
    />
  );
}
