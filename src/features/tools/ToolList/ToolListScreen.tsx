import { useSelector } from 'react-redux';
import { FramedList, FramedRow } from '~/components/FramedList';
import { getAddress } from '~/core/helpers/maps';
import { getTranslationByDescription } from '~/core/labels';
import { useNavigation } from '~/routing/useNavigation';
import { ERoute } from '~/schema';
import { selectWosaTools, type ToolEntry } from '../models/tools';
import { RoundPicture } from '../RoundPicture';

/** The tools that the open order plans. */
export const ToolListScreen = () => (
  <FramedList
    data={useSelector(selectWosaTools)}
    keyExtractor={({ Tool }) => Tool.ToolId ?? ''}
    renderItem={({ item }) => <ToolRow {...item} />}
  />
);

function ToolRow({ Tool, Address, Avatar }: ToolEntry) {
  const { navigate } = useNavigation();
  return (
    <FramedRow
      left={<RoundPicture source={Avatar} size={32} />}
      title={getTranslationByDescription(Tool.Title)}
      subtitle={getAddress(Address)}
      onPress={() => navigate(ERoute.TOOL_DETAILS, { id: Tool.ToolId ?? '' })}
    />
  );
}
