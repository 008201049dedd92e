/** For comparisons: the text of a reason can have a time or a number in it that differs with each answer. */
export const withoutNumbers = (reason: string) => reason.replace(/\S*\d\S*/g, '');

/** A time with seconds is that of the answer, and no news. Others can be that of a booked time. */
export const withoutMoments = (reason: string) => reason.replace(/\S*\d:\d\d:\d\S*/g, '');
