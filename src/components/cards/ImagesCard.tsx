import { useRoute } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import type { RootState } from '~/core/store';
import { useTranslation } from '~/i18n';
import { selectAttachments } from '~/models/attachments/attachments';
import { selectWosaGroupIds } from '~/models/orders/workOrderSchedulingAssignment';
import { useCloseAbove } from '~/routing/useCloseAbove';
import { useCurrentRoute } from '~/routing/useCurrentRoute';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute, MobileStatuses } from '~/schema';
import { CheckedCard, RequiredCard } from '../checks/CheckedCard';
import type { Validator } from '../checks/checks';
import { CardSkeleton } from '../Skeleton';

/**
 * Some orders can't be finished without a picture of the work: one of an assignment. Those that came with the order have none.
 * Signatures count, too.
 */
export const imageCheck: Validator<'Image'> = {
  key: 'Image',
  isMandatory: settings => settings?.IsMandatory === true,
  validation({ status, rootState }) {
    if (status !== MobileStatuses.FINISHED) return undefined;
    const { data } = rootState.attachments;
    return { isValid: selectWosaGroupIds(rootState).some(id => Object.keys(data[id] ?? {}).length > 0) };
  },
};

interface ImagesCardProps {
  objectId: string;
  objectType: 'WorkOrder' | 'Ticket';
  isLocked: boolean;
  /** The pictures belong to a form, and are only stored together with it. */
  isStaged?: boolean;
  /** The form needs at least one picture. */
  isMandatory?: boolean;
}

/** The number of pictures of an order or a ticket. A press opens them. */
export function ImagesCard({ isMandatory, ...pictures }: ImagesCardProps) {
  const { objectId, objectType, isStaged } = pictures;
  const { t } = useTranslation('cards');
  const { jumpOnStack, navigate } = useNavigation();
  const isOpen = useCurrentRoute(ERoute.IMAGE_LIST);
  const { name: form } = useRoute();
  const closeAbove = useCloseAbove();
  const isLoading = useSelector(
    ({ attachments, loading, workOrderSchedulingAssignment: { selectedId } }: RootState) =>
      loading.effects.attachments.getAttachments && !isStaged && !attachments.data[selectedId],
  );
  const total = useSelector((state: RootState) => selectAttachments(state, objectId, objectType).length);
  if (isLoading) return <CardSkeleton />;
  const card = {
    error: t('validation.error.images'),
    title: t('images.title'),
    subtitle: t(total === 1 ? 'images.images_singular' : 'images.images_plural', { total }),
    icon: 'image',
    focused: isOpen,
  } as const;
  if (!isStaged)
    return (
      <CheckedCard {...card} check={imageCheck} onPress={() => jumpOnStack(ERoute.IMAGE_LIST, pictures)} />
    );
  // A jump would close the form. On a tablet the form stays beside its pictures.
  return (
    <RequiredCard
      {...card}
      isMissing={isMandatory && !total}
      onPress={() => {
        if (closeAbove()) navigate(ERoute.IMAGE_LIST, { move: form as ERoute, ...pictures });
      }}
    />
  );
}
