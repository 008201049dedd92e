/** Loads the fonts and the global styles. */
import './look.css';

/** Sets the language in which screen readers pronounce texts and the browser divides words. */
export const setPageLanguage = (language: string) => {
  document.documentElement.lang = language.toLowerCase();
};
