/*
 * Makes two orders for the well pumps, one with reserved parts and one with parts already used,
 * and fills the main store with a long range of screws. The screws are computed once as a list of
 * id, size and length, and this list then feeds both the products and their stock, so the ids
 * can't drift apart. The used parts belong to order 6101, whose number is written into the helper
 * for them. SEAL-32, GLYCOL and MOTOR-075 are only referred to here; their product records are in
 * products.ts.
 */
import type { RecordOf } from '~/schema';
import type { Records } from '../cloud';
import { onOrder, orderId, ordersOf, planned } from './jobs';
import { LENA, NORTH } from './people';
import { at, text } from './words';

/**
 * One product needs records of two kinds, itself and a name for each language, so the result is a
 * small Records object. The export takes these apart again and joins the lists kind by kind. The
 * language in ProductTextId keeps the names of one product distinct.
 */
const product = (ProductId: string, english: string, german: string): Records => ({
  Product: [{ ProductId, ExternalId: ProductId, Unit: 'pc' }],
  ProductText: text(english, german).map(name => ({
    ...name,
    ProductId,
    ProductTextId: `${ProductId}~${name.Language}`,
  })),
});

/**
 * The id consists of place and product, such as VAN-7~81002, so each pair may occur only once. The
 * organization is fixed to NORTH, and any place but the van gets the bin 11-02.
 */
const stock = (StorageLocation: string, ProductId: string, Stock: number): RecordOf<'ProductStock'> => ({
  ProductStockId: `${StorageLocation}~${ProductId}`,
  StorageLocation,
  OrganizationId: NORTH,
  ProductId,
  Stock,
  StorageBinId: StorageLocation === 'VAN-7' ? 'B1' : '11-02',
  Unit: 'pc',
});

const lengths = [10, 12, 16, 20, 25, 30, 35, 40, 45, 50, 55, 60, 65, 70, 75, 80, 90, 100, 110, 120, 140];
/**
 * Each of the 10 widths is combined with all 21 lengths, which makes 210 screws; flatMap keeps
 * them in one flat list. Width 8 and length 40 give the id SCREW-M8-40 and the size M8 × 40. The
 * length also stays as a number, because the stock is 50 + length, here 90 pieces.
 */
const screws = [3, 4, 5, 6, 8, 10, 12, 14, 16, 20].flatMap(width =>
  lengths.map(length => ({ id: `SCREW-M${width}-${length}`, size: `M${width} × ${length}`, length })),
);

/** A line that the back end has already processed. */
const sent = (
  id: string,
  ProductId: string,
  Quantity: string,
  BatchId = '',
): RecordOf<'ProductConfirmation'> => ({
  ...onOrder(6101),
  OrderId: orderId(6101),
  ProductConfirmationId: id,
  ProductId,
  Quantity,
  BatchId,
  Type: '',
  Unit: ProductId === 'GLYCOL' ? 'l' : 'pc',
  StorageLocation: 'VAN-7',
  Status: 'PENDING',
  ChangeControl: { UserId: LENA, TimeStamp: at(-1, '15:20') },
  CloudStatusControl: { SentToBackend: 'X', SentToBackendTimeStamp: at(-1, '18:00') },
});

/**
 * Order 6101 must keep its number, since the lines made by sent point to it. Product ids are
 * strings throughout: as a number, 00001002 would lose its leading zeros and no longer match its
 * product.
 */
const orders = ordersOf([
  {
    number: 6100,
    title: 'Overhaul well pump 1',
    description: 'The pump runs hot. Replace the motor and all seals, and fill up the cooling circuit.',
    asset: 'WW-PUMP-1',
    tasks: ['Replace motor and seals'],
    parts: [{ user: LENA, ...planned(1, '08:00', '11:00') }],
    more: {
      AssetList: ['WW-PUMP-1', 'WW-MOTOR-1'].map(AssetId => ({
        AssetListId: `6100~${AssetId}`,
        AssetId,
        IsConfirmed: true,
      })),
      PlannedProducts: [
        { ProductId: 'SEAL-32', Amount: 2, StorageLocation: 'VAN-7', ReservationNumber: 'R-6101' },
        { ProductId: '00001002', Amount: 4, StorageLocation: 'VAN-7', ReservationNumber: 'R-6102' },
        { ProductId: 'STRAINER-50', Amount: 1, StorageLocation: 'VAN-7', ReservationNumber: 'R-6103' },
        { ProductId: 'GLYCOL', Amount: 3, StorageLocation: 'VAN-7', ReservationNumber: 'R-6104' },
        { ProductId: 'MOTOR-075', Amount: 1, StorageLocation: 'VAN-7', ReservationNumber: 'R-6105' },
      ],
    },
  },
  {
    number: 6101,
    title: 'Cooling circuit loses pressure',
    description: 'The leak is mended. Fill up the circuit, and return what was too much.',
    asset: 'WW-PUMP-2',
    priority: 'LOW',
    tasks: ['Fill up the circuit'],
    parts: [{ user: LENA, ...planned(1, '11:30', '13:00'), status: 'PAUSED' }],
  },
]);

/**
 * Each element holds lists of its own, 213 elements in all: three single products and the 210
 * screws. The lists are optional in Records, so the export falls back to an empty one when it
 * flattens them.
 */
const products = [
  product('00001002', 'Hose clamp 25 mm', 'Schlauchschelle 25 mm'),
  product('81002', 'Pipe clamp 1 inch', 'Rohrschelle 1 Zoll'),
  product('STRAINER-50', 'Suction strainer DN 50', 'Saugkorb DN 50'),
  ...screws.map(({ id, size }) => product(id, `Hexagon screw ${size}`, `Sechskantschraube ${size}`)),
];

/** Orders with planned and used spare parts, and the many small parts of the main store. */
export const parts: Records = {
  ...orders,
  Product: products.flatMap(({ Product = [] }) => Product),
  ProductText: products.flatMap(({ ProductText = [] }) => ProductText),
  ProductStock: [
    stock('VAN-7', '81002', 6),
    stock('VAN-7', '00001002', 12),
    ...screws.map(({ id, length }) => stock('MAIN-NORTH', id, 50 + length)),
  ],
  ProductConfirmation: [sent('SENT-1', 'SEAL-32', '3'), sent('SENT-2', 'GLYCOL', '3', 'G-24-07')],
};
