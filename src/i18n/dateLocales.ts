import de from 'dayjs/locale/de';
import en from 'dayjs/locale/en';
import es from 'dayjs/locale/es';
import fr from 'dayjs/locale/fr';
import nl from 'dayjs/locale/nl';
import pt from 'dayjs/locale/pt';
import { i18n } from './instance';

/** The date library's data for each language, such as the names of months and weekdays. */
export const dateLocales: Record<string, ILocale> = { DE: de, EN: en, ES: es, FR: fr, NL: nl, PT: pt };

/** The date data of the current language. Weeks start on Monday, and the first week of a year contains 4 January. */
export const getDateLocale = () => ({ ...(dateLocales[i18n.language] ?? en), weekStart: 1, yearStart: 4 });
