/*
 * Names what a form belongs to, for use in its card. Each component takes an id and reads the rest
 * from the store, so a changed title shows up without the card passing it on.
 */
import { useSelector } from 'react-redux';
import { generateKey } from '~/core/labels';
import type { RootState } from '~/core/store';
import { TouchTarget } from '~/headless/TouchTarget';
import { Pressable, Text } from '~/kit';
import { getAssetDisplayId, selectAssetById } from '~/models/assets/assets';
import { selectTask } from '~/models/orders/tasks';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';

/** Names the asset of a form, and opens it. Its entry in the order's list can be confirmed there. */
export function AssetLink({ id, assetListItemId }: { id: string; assetListItemId: string }) {
  const { navigate } = useNavigation();
  const asset = useSelector((state: RootState) => selectAssetById(state, id));
  const open = () =>
    navigate(ERoute.ASSETS, {
      assetId: id,
      assetListItemId,
      move: ERoute.SMARTFROM_LIST,
      isAssetBrowser: false,
    });
  const title = asset.AssetTexts?.Title || asset.Title;
  // Empty parts are dropped before joining, so an asset with nothing but the title "Gate valve"
  // reads just that, without a stray dash.
  return (
    <Pressable role="link" onPress={open} style={{ alignSelf: 'flex-start' }}>
      <TouchTarget />
      <Text typography="body2" type="hyperlink">
        {[generateKey(getAssetDisplayId(asset)), title].filter(Boolean).join(' - ')}
      </Text>
    </Pressable>
  );
}

/** Names the task of a form. */
export function TaskName({ id }: { id: string }) {
  // The selector has to answer with an object for an unknown id as well, since it is taken apart
  // at once. Without a title nothing is rendered.
  const { TaskCounter, Title } = useSelector((state: RootState) => selectTask(state, id));
  return (
    !!Title && (
      <Text typography="body2">
        {generateKey(TaskCounter)} - {Title}
      </Text>
    )
  );
}
