/** For a mark that consists only of its colour. It is also drawn where the user's system has colours of its own. */
export const ownColour = { dataSet: { ownColour: '' } };
