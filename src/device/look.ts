/** Loads the fonts and the global styles. */
import './look.css';

/** Sets the language in which screen readers pronounce texts and the browser divides words. */
export const setPageLanguage = (language: string) => {
  document.documentElement.lang = language.toLowerCase();
};

/** Fetches all fonts. Otherwise the browser waits with each until one of its letters is shown. */
export const fetchFonts = () => Promise.all(Array.from(document.fonts, font => font.load()));
