import { useState } from 'react';
import { ScrollView } from 'react-native';
import type { Path } from '~/device/StateTree';
import { StatePartTree } from './StatePartTree';
import { canEdit } from './stateEdits';
import { ValueEditor } from './ValueEditor';

/** Shows the part of the store at `top`. After a long press on a key the user can change its value. */
export function StateEditor({ top }: { top: Path }) {
  const [edited, setEdited] = useState<Path>();
  return (
    <>
      <ScrollView>
        <StatePartTree top={top} onLongPress={path => canEdit(path) && setEdited(path)} />
      </ScrollView>
      {edited && (
        <ValueEditor
          path={edited}
          title={edited.slice(top.length).join('.')}
          onClose={() => setEdited(undefined)}
        />
      )}
    </>
  );
}
