import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { hasPictures, type PoolName } from '~/schema';
import { createRandom } from '~tests/random';
import { IntegrationError, NO_REASON } from '../../integration';
import { toRecordId } from '../places';
import type { Learned } from './learned';
import { planUpload } from './plan';
import { isPicture, type Unsent } from './unsent';

/** What is wrong with the cloud, or with a gateway on the way. */
interface Trouble {
  /** The status with which it refuses a call. Without one there is no answer. */
  status?: number;
  /** How long a refusal takes. */
  seconds: number;
  /** It always refuses so many of all records. */
  share?: number;
  /** It always refuses the records of this kind. */
  pool?: PoolName;
  /** It refuses everything for so many seconds, before a third of the syncs. */
  outage?: number;
}

/** What a technician records on an order. */
const WORK: PoolName[] = [
  'TimeConfirmation',
  'Comment',
  'Attachment',
  'CheckListData',
  'ProductConfirmation',
  'MeasuringDocument',
  'Status',
];

const SYNCS = 30;

/** After so many syncs the user has heard of each refused record. */
const PATIENCE = 8;

interface Written extends Unsent {
  isBad: boolean;
  /** How many syncs haven't sent it, though the cloud was well. */
  syncs: number;
}

/** Lets a technician work and sync for some days. Answers the worst that has happened. */
function play(seed: number, { status, seconds, share = 0, pool, outage = 0 }: Trouble) {
  const random = createRandom(seed);
  const learned: Learned = { failures: {}, kinds: {} };
  const waiting = new Map<string, Written>();
  const told = new Set<string>();
  const worst = { syncs: 0, requests: 0, pictures: 0, seconds: 0, untold: 0, falsely: 0 };
  let outageEnd = 0;
  const pass = (time: number) => vi.setSystemTime(Date.now() + time);

  function write(poolname: PoolName, key: string) {
    pass(1);
    const isBad = pool ? poolname === pool : random() < share;
    const entry = { poolname, key, stamp: Date.now(), data: '{}', isBad, syncs: 0 };
    waiting.set(toRecordId(entry), entry);
  }

  /** Answers whether something has arrived. */
  function upload(withPictures: boolean) {
    const unsent = [...waiting.values()].filter(({ poolname }) => withPictures || !hasPictures(poolname));
    const plan = planUpload(unsent, learned, withPictures);
    const start = Date.now();
    let [requests, pictures, hasSent, isLost] = [0, 0, false, false];
    for (let next = plan.next(); next.length && !isLost; next = plan.next()) {
      const all = next.flatMap(version => waiting.get(toRecordId(version)) ?? []);
      const isLarge = all.some(isPicture) && isPicture(all[0] as Written);
      const piece = isLarge ? all.slice(0, 1) : all.filter(entry => !isPicture(entry));
      const chunks = plan.toCalls(piece) as Written[][];
      const isOut = Date.now() < outageEnd;
      const failed = chunks.filter(chunk => isOut || chunk.some(({ isBad }) => isBad));
      const time = failed.length ? seconds * 1000 : 50;
      pass(time);
      requests++;
      pictures += Number(isLarge && failed.length > 0);
      if (failed.length && !status) {
        isLost = !plan.lose(piece, time);
        continue;
      }
      const accepted = chunks.filter(chunk => !failed.includes(chunk)).flat();
      for (const entry of accepted) waiting.delete(toRecordId(entry));
      hasSent ||= accepted.length > 0;
      plan.accept(accepted);
      const isWhole = failed.length === chunks.length;
      if (failed.length)
        plan.fail(isWhole ? [piece] : failed, new IntegrationError(NO_REASON, status), time, isWhole);
    }
    if (!isLost && !plan.isEmpty()) {
      const { refused, untried } = plan.judge(version => told.has(toRecordId(version)), false);
      for (const id of [...refused, ...untried.map(({ version }) => version)].map(toRecordId)) {
        worst.falsely += Number(!waiting.get(id)?.isBad);
        told.add(id);
      }
    }
    if (!hasSent) worst.requests = Math.max(worst.requests, requests);
    worst.pictures = Math.max(worst.pictures, pictures);
    worst.seconds = Math.max(worst.seconds, Math.round((Date.now() - start) / 1000));
    return hasSent;
  }

  for (let sync = 0; sync < SYNCS; sync++) {
    for (const poolname of WORK) if (random() < 0.7) write(poolname, `${sync}`);
    if (random() < 0.3) outageEnd = Date.now() + outage * 1000;
    const isWell = Date.now() >= outageEnd;
    upload(false);
    while (upload(true)) upload(false);
    for (const entry of waiting.values())
      if (isWell && !entry.isBad) worst.syncs = Math.max(worst.syncs, ++entry.syncs);
    pass(1_800_000);
  }
  for (const [id, { isBad, key }] of waiting)
    worst.untold += Number(isBad && Number(key) < SYNCS - PATIENCE && !told.has(id));
  return worst;
}

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(() => void vi.useRealTimers());

const refused = { status: 403, seconds: 0.1 };
const gaveUp = { status: 504, seconds: 60 };
const silent = { seconds: 61 };

it.each<[string, Trouble]>([
  ['one record of 20 is refused', { ...refused, share: 0.05 }],
  ['a gateway gives up on one of 20', { ...gaveUp, share: 0.05 }],
  ['one of 20 gets no answer', { ...silent, share: 0.05 }],
  ['a firewall stops all pictures', { ...refused, pool: 'Attachment' }],
  ['all times are refused', { ...refused, pool: 'TimeConfirmation' }],
  ['a gateway gives up on all checklists', { ...gaveUp, pool: 'CheckListData' }],
  ['no status gets an answer', { ...silent, pool: 'Status' }],
  ['the cloud is away for a second', { ...refused, outage: 1 }],
  ['the cloud is away for two hours', { ...gaveUp, outage: 7200 }],
])('good records arrive if %s', (_, trouble) => {
  const days = Array.from({ length: 12 }, (_, seed) => play(seed, trouble));
  const find = (name: keyof (typeof days)[0]) => Math.max(...days.map(day => day[name]));
  expect({
    wrong: [find('untold'), find('falsely')],
    syncs: find('syncs') <= 1,
    requests: find('requests') <= 5,
    pictures: find('pictures') <= 1,
    seconds: find('seconds') <= 125,
  }).toEqual({ wrong: [0, 0], syncs: true, requests: true, pictures: true, seconds: true });
});

it('the plan looks no more often at each refused picture if there are more of them', () => {
  /** How often the plan reads what is known of a picture. */
  function countReads(pictures: number) {
    let reads = 0;
    const get = (known: Learned['failures'], id: string) => {
      reads++;
      return known[id];
    };
    const failures = new Proxy<Learned['failures']>({}, { get });
    const versions = Array.from({ length: pictures }, (_, place) => {
      const version = { poolname: 'Attachment', key: `${place}`, stamp: place * 600_000 } as const;
      failures[toRecordId(version)] = { stamp: version.stamp, time: 1, proof: 3 };
      return version;
    });
    planUpload(versions, { failures, kinds: {} }, true).next();
    return reads / pictures;
  }
  expect(countReads(200)).toBeCloseTo(countReads(20), 0);
});
