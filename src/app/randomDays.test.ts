import { it } from 'vitest';
import { runDay } from '~tests/randomDays';

/** Other days can be tried with the environment variable DAYS, such as DAYS=100-199. */
const [first = 1, last = first] = (process.env.DAYS ?? '1-8').split('-').map(Number);
const seeds = Array.from({ length: last - first + 1 }, (_, index) => first + index);

it.each(seeds)('on the random day %i all that was recorded arrives, and no correction is undone', runDay);
