/** A text in English and German. Colleagues who speak another language read the English one. */
export const text = (english: string, german: string) => [
  { Language: 'EN', Text: english },
  { Language: 'DE', Text: german },
  ...['ES', 'FR', 'NL', 'PT'].map(Language => ({ Language, Text: english })),
];

/** A time relative to today: `at(1, '08:30')` is tomorrow at half past eight. */
export function at(days: number, time = '00:00'): number {
  const [hours = 0, minutes = 0] = time.split(':').map(Number);
  const date = new Date();
  date.setDate(date.getDate() + days);
  return date.setHours(hours, minutes, 0, 0);
}

/** The ids of the priorities. Lists sort by them, so the most urgent one comes first. */
export const Urgency = { URGENT: '1', HIGH: '2', NORMAL: '3', LOW: '4' } as const;
