import { getTexts, useTranslation } from '~/i18n';

/**
 * The kit's settings. In the patterns "dd" is the day, "MM" the month, "yyyy" the year, "HH" the hour and "mm" the
 * minute.
 */
export const config = {
  dateFormat: 'dd/MM/yyyy',
  timeFormat: 'HH:mm',
  setFormats(dateFormat: string, timeFormat: string) {
    Object.assign(config, { dateFormat, timeFormat });
  },
  getDateFormat: () => config.dateFormat,
};

/** The texts of the kit's components in the current language. */
export function useTranslations() {
  // Makes the component render again when the language or the texts change.
  useTranslation();
  return {
    datePicker: getTexts('components', 'DatePicker'),
    description: getTexts('components', 'Description'),
    repeater: getTexts('components', 'Repeater'),
    signature: getTexts('components', 'Signature'),
    timePicker: getTexts('components', 'TimePicker'),
    upload: getTexts('components', 'Upload'),
    screensImageEditor: getTexts('screens', 'ImageEditor'),
  };
}
