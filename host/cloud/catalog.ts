import { ExternalCatalogFields as Field, Pool } from '~/schema';
import type { Answer } from './answer';
import type { RecordStore } from './records';
import { plain, toPage } from './signInPage';

/** An item of the external catalogue. */
export interface CatalogItem {
  productId: string;
  title: string;
  unit: string;
  price: string;
}

const BASE = '/catalog';
/** The page at this address tells the app that the cart was submitted. */
const HOOK = 'field-service';

/**
 * A shop for spare parts, whose page the app shows. It has the app's origin, since a browser reveals the address of a
 * frame only to pages of the same origin.
 */
export function createCatalog(items: CatalogItem[], records: RecordStore) {
  const carts = new Map<string, Record<string, string>[]>();

  const readCart: Answer<{ key: string }> = ({ key }, { sees }) =>
    sees(Pool.WorkOrderSchedulingAssignment, key) ? (carts.get(key) ?? []) : [];

  return {
    answers: { 'read-external-catalog-cart': readCart },

    /** The entry of the global settings that tells the app where to find the catalogue. */
    entry: (origin: string) => ({ Url: origin + BASE, HookUrl: HOOK }),

    async respond(request: Request): Promise<Response> {
      const { pathname, searchParams } = new URL(request.url);
      const assignment = searchParams.get('woid') ?? '';
      if (!records.get(Pool.WorkOrderSchedulingAssignment, assignment))
        return new Response('There is no such assignment.', { status: 404 });
      if (request.method !== 'POST') return toPage(formFor(items, assignment), 'Catalogue');
      if (pathname !== `${BASE}/submit/${HOOK}`) return new Response(null, { status: 404 });
      const typed = new URLSearchParams(await request.text());
      const cart = items.flatMap(({ productId, title, unit, price }) => {
        const quantity = typed.get(productId);
        if (!quantity || quantity === '0') return [];
        return {
          [Field.ProductId]: productId,
          [Field.Title]: title,
          [Field.Quantity]: quantity,
          [Field.Unit]: unit,
          [Field.Price]: price,
          [Field.Currency]: 'EUR',
        };
      });
      carts.set(assignment, cart);
      return toPage('<p>Thank you.</p>', 'Catalogue');
    },
  };
}

const formFor = (items: CatalogItem[], assignment: string) => `
  <form method="post" action="${BASE}/submit/${HOOK}?woid=${encodeURIComponent(assignment)}">
    <h1>Spare parts</h1>
    ${items
      .map(
        ({ productId, title, unit, price }) => `
    <label>${plain(`${title}, ${price} EUR/${unit}`)}
      <input name="${plain(productId)}" type="number" min="0" value="0" /></label>`,
      )
      .join('')}
    <button>Submit cart</button>
  </form>`;
