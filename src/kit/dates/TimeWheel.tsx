import { memo, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { Text } from '../primitives/Text';
import {
  ABOVE,
  getDuration,
  getInitialScrollIndex,
  getJump,
  getOptions,
  getValue,
  ITEM_HEIGHT,
  type TimeType,
  VISIBLE_ITEMS,
} from './wheel';

interface Props {
  numberOfItems?: number;
  repeat?: number;
  padNumbers?: boolean;
  is24Hours?: boolean;
  type?: TimeType;
  /** Where the wheel stands first. */
  value?: number;
  onChange: (value: number) => void;
  /** The name for screen readers. */
  label: string;
}

const steps: Record<string, number> = { ArrowUp: 1, ArrowDown: -1, PageUp: 10, PageDown: -10 };

/** A wheel of numbers without an end. The highlighted one, in the middle, is chosen. */
export function TimeWheel({ numberOfItems: count = 24, repeat = 7, value = 0, onChange, ...props }: Props) {
  const { padNumbers = false, is24Hours = true, type = 'time', label } = props;
  const options = useMemo(
    () => getOptions({ numberOfItems: count, repeat, padNumbers, is24Hours, type }),
    [count, repeat, padNumbers, is24Hours, type],
  );
  const list = useRef<ScrollView>(null);
  /** Where the wheel stands, or where a press lets it turn to. */
  const offset = useRef(0);
  const isTurning = useRef(false);
  const chosen = getValue(count, value);
  const latest = useRef({ chosen, onChange });
  latest.current = { chosen, onChange };

  const [{ turnTo, follow, stop }] = useState(() => {
    const scroll = (y: number, animated = false) => {
      offset.current = y;
      list.current?.scrollTo({ y, animated });
    };
    const report = () => {
      const next = getDuration(count, offset.current);
      if (next !== latest.current.chosen) latest.current.onChange(next);
    };
    const stayOffEnds = () => {
      const rows = getJump(count, repeat, offset.current);
      if (rows) scroll(offset.current + rows * ITEM_HEIGHT);
      return rows;
    };
    return {
      turnTo(row: number, animated = true) {
        const jumped = stayOffEnds();
        isTurning.current = animated;
        scroll((row + jumped - ABOVE) * ITEM_HEIGHT, animated);
        report();
      },
      follow(y: number) {
        // What passes by on the way to a pressed row isn't chosen.
        if (isTurning.current && Math.abs(y - offset.current) > 1) return;
        isTurning.current = false;
        offset.current = y;
        stayOffEnds();
        report();
      },
      stop() {
        isTurning.current = false;
      },
    };
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: later the wheel itself changes the value
  useLayoutEffect(() => {
    offset.current = getInitialScrollIndex(count, repeat, value) * ITEM_HEIGHT;
    list.current?.scrollTo({ y: offset.current, animated: false });
  }, []);

  const onKeyDown = (event: { key: string; preventDefault: () => void }) => {
    const step = steps[event.key];
    if (!step) return;
    event.preventDefault();
    turnTo(Math.round(offset.current / ITEM_HEIGHT) + ABOVE + step);
  };
  const spinButton = {
    role: 'spinbutton',
    tabIndex: 0,
    'aria-label': label,
    'aria-valuemin': 0,
    'aria-valuemax': count - 1,
    'aria-valuenow': chosen,
    'aria-valuetext': options[chosen]?.trim(),
    onKeyDown,
    onWheel: stop,
  } as object;
  return (
    <ScrollView
      {...spinButton}
      ref={list}
      showsVerticalScrollIndicator={false}
      scrollEventThrottle={16}
      onScroll={({ nativeEvent }) => follow(nativeEvent.contentOffset.y)}
      onTouchStart={stop}
      style={[styles.wheel, { width: is24Hours ? 50 : 80 }]}
    >
      <Rows options={options} onPress={turnTo} />
    </ScrollView>
  );
}

interface RowsProps {
  options: string[];
  onPress: (row: number) => void;
}

/** All rows are drawn at once, to be there however fast the wheel turns. */
const Rows = memo(({ options, onPress }: RowsProps) =>
  options.map((option, row) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the same options come again and again
    <Text key={row} aria-hidden typography="h5" onPress={() => onPress(row)} style={styles.row}>
      {option}
    </Text>
  )),
);

/** By these styles, which the platform's types don't know, browsers let a list come to rest on a row. */
const snapping: object = { scrollSnapType: 'y mandatory' };
const snapped: object = { scrollSnapAlign: 'start' };

const styles = StyleSheet.create({
  wheel: { flexGrow: 0, height: ITEM_HEIGHT * VISIBLE_ITEMS, userSelect: 'none', ...snapping },
  row: { height: ITEM_HEIGHT, lineHeight: ITEM_HEIGHT, textAlign: 'center', ...snapped },
});
