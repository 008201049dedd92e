/** For the text of a dialog. Screen readers read it out after the dialog's name. */
export const dialogMessage = { dataSet: { message: '' } };
