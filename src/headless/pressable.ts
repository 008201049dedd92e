/** Properties that make a text a link or a button, which the keyboard can press, too. */
export const pressable = (press: () => void, role: 'link' | 'button') => ({
  role,
  tabIndex: 0 as const,
  onPress: press,
  onKeyDown: (event: { key: string }) => {
    if (event.key === 'Enter') press();
  },
});
