/*
 * Runs runDay as one test for each seed from readSeeds.
 */
import { it } from 'vitest';
import { readSeeds } from '~tests/random';
import { runDay } from '~tests/randomDays';

it.each(readSeeds('1-8'))(
  'on the random day %i all that was recorded arrives, and no correction is undone',
  runDay,
);
