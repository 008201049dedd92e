/** Colours the bar above the app, where the device has one. */
export const setStatusBarColor = (color: string) =>
  document.querySelector('meta[name=theme-color]')?.setAttribute('content', color);
