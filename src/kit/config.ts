import { getTexts, useTranslation } from '~/i18n';

/** The kit's settings. Patterns write the day as "dd", the month "MM", the year "yyyy", hours "HH", minutes "mm". */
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
  // Draws the component again when language or texts change.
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
