/**
 * Change the case of the first character only; missing text gives ''.
 */
export const capitalizeFirstLetter = (text = '') => text.charAt(0).toUpperCase() + text.slice(1);

export const toLowerFirstLetter = (text = '') => text.charAt(0).toLowerCase() + text.slice(1);
