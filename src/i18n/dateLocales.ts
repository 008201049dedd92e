import de from 'dayjs/locale/de';
import en from 'dayjs/locale/en';
import es from 'dayjs/locale/es';
import fr from 'dayjs/locale/fr';
import nl from 'dayjs/locale/nl';
import pt from 'dayjs/locale/pt';
import { i18n } from './instance';

/** What the date library knows of each language: the names of months and weekdays, relative times and more. */
export const dateLocales: Record<string, ILocale> = { DE: de, EN: en, ES: es, FR: fr, NL: nl, PT: pt };

/** The date locale of the current language. Weeks begin on Monday, and the first of a year holds 4 January. */
export const getDateLocale = () => ({ ...(dateLocales[i18n.language] ?? en), weekStart: 1, yearStart: 4 });
