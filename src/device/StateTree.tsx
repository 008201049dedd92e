import { useEffect, useRef } from 'react';
import { JSONTree, type KeyPath } from 'react-json-tree';

/** The keys from the top of the data down to a value. Ids may contain any character, so they are never joined. */
export type Path = (string | number)[];

interface StateTreeProps {
  data: unknown;
  /** The colours, by their names in the base16 scheme. */
  theme: Record<`base0${string}`, string>;
  /** The shown text of a value that is neither a record nor a list. */
  toText: (value: unknown, path: Path) => string;
  /** Called after a long press on a key. */
  onLongPress?: (path: Path) => void;
}

/** Shows nested data as a tree, whose entries open with a press. */
export default function StateTree({ data, theme, toText, onLongPress }: StateTreeProps) {
  return (
    <div style={{ overflowX: 'auto', font: '14px/1.5 monospace', background: theme.base00 }}>
      <JSONTree
        hideRoot
        data={data}
        theme={{ ...theme, value: unindented }}
        labelRenderer={keys => <Key name={keys[0]} onLongPress={() => onLongPress?.(toPath(keys))} />}
        valueRenderer={(_, value, ...keys) => toText(value, toPath(keys))}
      />
    </div>
  );
}

/** By default the library indents texts backwards, which would divide short keys. */
const unindented = ({ style }: { style?: object }) => ({ style: { ...style, textIndent: 0 } });

/** The library names the last key first. */
const toPath = (keys: KeyPath): Path => keys.toReversed();

const keyStyle = {
  border: 0,
  padding: 0,
  font: 'inherit',
  textAlign: 'left',
  color: 'inherit',
  background: 'none',
  cursor: 'inherit',
  userSelect: 'none',
  WebkitTouchCallout: 'none',
} as const;

/** As long as for the buttons of React Native. Those can't be used here, since they would keep presses from the tree. */
const LONG_PRESS = 500;

/** The right mouse button and the keyboard's menu key do the same as a long press. */
function Key({ name, onLongPress }: { name?: string | number; onLongPress: () => void }) {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const stop = () => clearTimeout(timer.current);
  useEffect(() => () => clearTimeout(timer.current), []);
  return (
    <button
      type="button"
      onPointerDown={() => {
        timer.current = setTimeout(onLongPress, LONG_PRESS);
      }}
      onPointerUp={stop}
      onPointerLeave={stop}
      onPointerCancel={stop}
      onContextMenu={event => {
        event.preventDefault();
        stop();
        onLongPress();
      }}
      style={keyStyle}
    >
      {/* biome-ignore lint/correctness/noReactNativeRawText: the browser's own elements contain texts */}
      {name}:
    </button>
  );
}
