import type { ViewStyle } from 'react-native';

/**
 * Gives what tells of work, such as a part of a busy button, this look a moment after it is there. Most work is done sooner,
 * and it would only flash. Spinners wait as long (`look.css`).
 */
export const afterMoment = (look: ViewStyle): object => ({
  animationKeyframes: { to: look },
  animationDelay: '0.2s',
  animationDuration: '0.1s',
  animationFillMode: 'forwards',
});
