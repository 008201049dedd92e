/** Takes away what the page shows until the app has something to show. */
export const closeSplash = () => document.getElementById('splash')?.remove();
