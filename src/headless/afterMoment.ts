import type { ViewStyle } from 'react-native';

/**
 * Gives a part of a busy button this look after a moment, also if the button is busy from its first frame on. Most work is
 * done sooner, and the button would only flash. Spinners wait as long (`look.css`).
 */
export const afterMoment = (look: ViewStyle): object => ({
  animationKeyframes: { to: look },
  animationDelay: '0.2s',
  animationDuration: '0.1s',
  animationFillMode: 'forwards',
});
