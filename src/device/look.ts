/** Loads the fonts and the global styles. */
import './look.css';

/**
 * Sets the language in which screen readers pronounce texts and the browser divides words. The page begins with it at the next
 * start.
 */
export function setPageLanguage(language: string): void {
  const code = language.toLowerCase();
  document.documentElement.lang = code;
  try {
    localStorage.setItem('language', code);
  } catch {
    // Some browsers refuse this in private windows. Then the page begins without a language.
  }
}

/** Fetches all fonts. Otherwise the browser waits with each until one of its letters is shown. */
export async function fetchFonts() {
  const fonts = Array.from(document.fonts);
  // The browser doesn't try again to fetch a font that the connection has cut off. It does so for new styles.
  if (fonts.some(({ status }) => status === 'error')) await renewStyles();
  await Promise.all(Array.from(document.fonts, font => font.load()));
}

const renewStyles = () =>
  Promise.all(
    Array.from(document.querySelectorAll<HTMLLinkElement>('link[rel=stylesheet]'), async old => {
      const renewed = old.cloneNode() as HTMLLinkElement;
      await new Promise(resolve => {
        renewed.onload = renewed.onerror = resolve;
        old.after(renewed);
      });
      (renewed.sheet ? old : renewed).remove();
    }),
  );
