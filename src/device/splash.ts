/** Removes the start screen once the app has something to show. */
export const closeSplash = () => document.getElementById('splash')?.remove();
