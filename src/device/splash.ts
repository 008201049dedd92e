/** Removes the start screen once the app has something to show. */
export function closeSplash() {
  document.getElementById('splash')?.remove();
  // The app itself is light.
  document.querySelector('meta[name=color-scheme]')?.remove();
}
