/** Fonts, the focus ring and what else the page needs to look right. */
import './look.css';

/** By it screen readers pronounce and long words are divided. */
export const setPageLanguage = (language: string) => {
  document.documentElement.lang = language.toLowerCase();
};
