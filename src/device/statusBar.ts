/** Sets the colour of the device's status bar. */
export const setStatusBarColor = (color: string) =>
  document.querySelector('meta[name=theme-color]')?.setAttribute('content', color);
