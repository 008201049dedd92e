/*
 * Joins the records of all areas into the options from which the cloud is created. Several areas
 * fill the same pool, so their lists are appended to each other. The logins come from the `User`
 * records, with the email as key and one password for all. Files travel separately from the
 * records, as blobs.
 */
import type { CloudOptions, Records } from '../cloud';
import { assetRounds } from './assetRounds';
import { assets } from './assets';
import { backlog } from './backlog';
import { catalog } from './catalog';
import { checklistFiles, checklistOrders, checklistRecords } from './checklists';
import { classifications, surveys } from './classifications';
import { colleagues } from './colleagues';
import { customers } from './customers';
import { documents, files } from './files';
import { formOrders, forms } from './forms';
import { histories } from './histories';
import { meters } from './meters';
import { newOrders } from './newOrders';
import { notes } from './notes';
import { orders } from './orders';
import { parts } from './parts';
import { PASSWORD, people } from './people';
import { products } from './products';
import { requests } from './requests';
import { settings } from './settings';
import { tickets } from './tickets';
import { times } from './times';
import { types } from './types';
import { work } from './work';

/**
 * An area has to be listed here to be loaded. Within a pool, the records keep the order of this
 * list.
 */
const areas: Records[] = [
  people,
  settings,
  types,
  colleagues,
  customers,
  assets,
  assetRounds,
  backlog,
  classifications,
  surveys,
  products,
  checklistRecords,
  checklistOrders,
  parts,
  forms,
  formOrders,
  documents,
  histories,
  meters,
  newOrders,
  notes,
  orders,
  requests,
  tickets,
  times,
  work,
];

/**
 * Demo data of a building-services company with two branches. The orders are planned around the day on which it is
 * loaded.
 */
export const demo = {
  records: areas.reduce<Record<string, object[]>>((all, area) => {
    // `colleagues` and `formOrders` both bring a `WorkOrder` list, and assigning the second would
    // drop the first. Ids aren't compared, so a record that occurs twice stays twice.
    for (const [pool, records] of Object.entries(area)) all[pool] = [...(all[pool] ?? []), ...records];
    return all;
  }, {}) as Records,
  users: Object.fromEntries((people.User ?? []).map(({ Email = '' }) => [Email, PASSWORD])),
  catalog,
  blobs: [...checklistFiles, ...files],
} satisfies CloudOptions;
