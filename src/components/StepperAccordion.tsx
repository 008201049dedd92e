/*
 * Draws each step as a header and a body, and moves between steps by replacing a place in the list
 * of open ones. That list is the caller's or the component's own state, and the headers, the
 * buttons and the focus all go by it. A second state remembers the steps that were open before:
 * their bodies are hidden when they close, not unmounted. Next and Previous first call the step's
 * callback and then change the list.
 */
import { type ReactNode, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { toggle } from '~/core/helpers/lists';
import { usePartFocus } from '~/device/focus/partFocus';
import { ownColour } from '~/headless/ownColour';
import { useTranslation } from '~/i18n';
import { Button } from './Button';
import { Row } from './Stack';
import { Text } from './Text';
import { theme } from './theme';

export interface StepperStep {
  /**
   * Also the React key and the accessible name of the step, so no two steps may have the same
   * headline.
   */
  headline: string;
  content: ReactNode;
  /**
   * Has no effect on the last step, which has no Next button.
   */
  isNextDisabled?: boolean;
  /** Called when the user goes on to the next step, or back to the one before. The accordion doesn't wait for them. */
  handleProceedCallback?: () => void;
  handleBackCallback?: () => void;
}

interface StepperAccordionProps {
  steps: StepperStep[];
  /** The places of the open steps. Without these the accordion begins with the first step. */
  openSteps?: number[];
  /**
   * Gets the whole new list of open places, not just the one that changed.
   */
  setOpenSteps?: (places: number[]) => void;
  /** The main button of the last step is busy. */
  loading?: boolean;
  /** A button is only shown if it has a handler. */
  handleBack?: () => void;
  /**
   * Belongs to the last step alone, whereas `handleBack` gives each opened step a cancel button.
   */
  onFinish?: () => void;
  /** The headers can be pressed, and several steps can be open. */
  manualStepping?: boolean;
}

/** Numbered steps below each other, of which one is open. A step keeps its content after it was opened once. */
export function StepperAccordion({ steps, manualStepping = false, ...props }: StepperAccordionProps) {
  const { t } = useTranslation();
  const { loading, handleBack, onFinish } = props;
  // This state exists even if the caller keeps the list, since hooks have to run in the same order
  // in each render. The two props belong together: with `openSteps` alone, a press would change
  // this state, which isn't read then.
  const own = useState([0]);
  const openSteps = props.openSteps ?? own[0];
  const setOpenSteps = props.setOpenSteps ?? own[1];
  const [shown, setShown] = useState<ReadonlySet<number>>(() => new Set());
  // Setting state during rendering makes React repeat the render before it draws the children, so
  // a newly opened body is there at once. The condition ends the repetition: with 0 shown and [1]
  // open, the set becomes {0, 1} and the next pass finds nothing to add.
  if (openSteps.some(place => !shown.has(place))) setShown(new Set([...shown, ...openSteps]));

  const openStep = useRef<View>(null);
  // With manual stepping the second argument stays `true`, whichever headers are pressed.
  // Otherwise it is the open place and changes with a move, for example from 0 to 1.
  usePartFocus(openStep, manualStepping || openSteps[0]);

  // Closes one step and opens another, and leaves further open ones alone: with [0, 2] open, going
  // from 0 to 1 gives [2, 1].
  const move = (from: number, to: number) => setOpenSteps([...openSteps.filter(place => place !== from), to]);

  return steps.map((step, place) => {
    const isOpen = openSteps.includes(place);
    const isLast = place === steps.length - 1;
    return (
      <View
        key={step.headline}
        ref={isOpen ? openStep : undefined}
        role="group"
        aria-label={step.headline}
        tabIndex={-1}
        style={styles.step}
      >
        {place > 0 && <View style={styles.connector} />}
        <Row
          align="stretch"
          style={styles.header}
          onPress={manualStepping ? () => setOpenSteps(toggle(openSteps, place)) : undefined}
          aria-expanded={manualStepping ? isOpen : undefined}
        >
          {/* A headline of several lines is higher than its number. */}
          <View style={styles.rail}>
            <View style={[styles.line, !place && styles.none]} />
            <View {...(isOpen && ownColour)} style={[styles.badge, isOpen && styles.active]}>
              <Text type="body1">{place + 1}</Text>
            </View>
            <View style={[styles.line, isOpen ? styles.open : isLast && styles.none]} />
          </View>
          <Text role="heading" numberOfLines={2} style={styles.headline}>
            {step.headline}
          </Text>
        </Row>
        {shown.has(place) && (
          <View style={[styles.body, !isOpen && styles.closed]}>
            <View style={styles.rail}>
              <View style={[styles.line, styles.open]} />
            </View>
            <View style={styles.content}>
              {step.content}
              <Row justify="flex-end" style={styles.buttons}>
                {handleBack && (
                  <Button
                    type="text"
                    label={t('commons:cancel')}
                    textStyle="uppercase"
                    disabled={loading}
                    onPress={handleBack}
                  />
                )}
                {place > 0 && (
                  <Button
                    label={t('commons:previous')}
                    background="grey500"
                    color="black"
                    disabled={loading}
                    onPress={() => {
                      // If the callback throws, the step stays open, because the move comes after
                      // it.
                      step.handleBackCallback?.();
                      // The first step has no such button, so the place can't fall below 0.
                      move(place, place - 1);
                    }}
                  />
                )}
                {!isLast && (
                  <Button
                    label={t('commons:next')}
                    color="black"
                    disabled={step.isNextDisabled}
                    onPress={() => {
                      step.handleProceedCallback?.();
                      // The last step has no such button, so there is a step at the next place.
                      move(place, place + 1);
                    }}
                  />
                )}
                {isLast && onFinish && (
                  <Button
                    label={t('screens:Signature.finish')}
                    color="black"
                    loading={loading}
                    onPress={onFinish}
                  />
                )}
              </Row>
            </View>
          </View>
        )}
      </View>
    );
  });
}

/**
 * The diameter of the circle and the width of the rail. The connector's margin of 32 / 2 - 1 = 15
 * puts its line, which is 2 wide, in the middle below the circle.
 */
const BADGE = 32;

/**
 * `none` works with opacity and not with `display`: the invisible line above the first number
 * still takes its share of the rail, which keeps the number in the middle of the header.
 */
const styles = StyleSheet.create({
  step: { outlineWidth: 0 },
  header: { gap: 12, minHeight: BADGE },
  badge: {
    alignItems: 'center',
    justifyContent: 'center',
    width: BADGE,
    height: BADGE,
    borderRadius: BADGE / 2,
    backgroundColor: theme.colors.grey500,
  },
  active: { backgroundColor: theme.colors.main },
  headline: { flex: 1, alignSelf: 'center' },
  connector: { width: 2, height: 16, marginLeft: BADGE / 2 - 1, backgroundColor: theme.colors.grey500 },
  body: { flexDirection: 'row', gap: 12 },
  closed: { display: 'none' },
  rail: { alignItems: 'center', width: BADGE },
  line: { flex: 1, width: 2, backgroundColor: theme.colors.grey500 },
  open: { backgroundColor: theme.colors.green500 },
  none: { opacity: 0 },
  content: { flex: 1, gap: 12, paddingVertical: 12 },
  buttons: { flexWrap: 'wrap', gap: 12 },
});
