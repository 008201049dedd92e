/*
 * Holds the general spare parts with their stock, the storage locations and the tools. One table
 * of tuples is the source for the products, for their names and for the unit in each stock entry.
 * A product therefore has to be in the table before a stock entry for it can find its unit.
 * Places, organizations and the address of the tools are joined by id.
 */
import type { RecordOf } from '~/schema';
import type { Records } from '../cloud';
import { NORTH, SOUTH } from './people';
import { text } from './words';

/** Each product with its names, its unit and further fields. */
const range: [id: string, english: string, german: string, unit: string, more?: RecordOf<'Product'>][] = [
  ['SEAL-32', 'Shaft seal 32 mm', 'Gleitringdichtung 32 mm', 'pc', { ManufacturerPartNumber: 'NF-2032' }],
  ['GASKET-SET', 'Gasket set', 'Dichtungssatz', 'pc', { ManufacturerPartNumber: 'NF-9001' }],
  ['BEARING-6204', 'Ball bearing 6204', 'Kugellager 6204', 'pc'],
  ['PUMP-32', 'Circulation pump CP 32', 'Umwälzpumpe CP 32', 'pc', { ManufacturerPartNumber: 'CP32-A' }],
  ['MOTOR-075', 'Pump motor 0.75 kW', 'Pumpenmotor 0,75 kW', 'pc', { Type: 'MOTOR' }],
  ['FILTER-F7', 'Filter F7, 592 × 592', 'Filter F7, 592 × 592', 'pc'],
  ['GLYCOL', 'Antifreeze', 'Frostschutz', 'l'],
  ['METER-Q4', 'Water meter Q4', 'Wasserzähler Q4', 'pc'],
];

/**
 * The unit comes from the fourth place of the tuple in range, and an id that isn't there leaves it
 * undefined. Only MAIN-SOUTH belongs to SOUTH; a further southern store would need a change here.
 * The last spread can replace the empty Batches. Nothing adds the batches up, so Stock must be
 * kept equal to their sum by hand: the glycol in the van has 12, from 4 and 8. The motors likewise
 * have as many serial ids as pieces.
 */
const stock = (
  StorageLocation: string,
  ProductId: string,
  Stock: number,
  StorageBinId: string,
  more: RecordOf<'ProductStock'> = {},
): RecordOf<'ProductStock'> => ({
  ProductStockId: `${StorageLocation}~${ProductId}`,
  StorageLocation,
  OrganizationId: StorageLocation === 'MAIN-SOUTH' ? SOUTH : NORTH,
  ProductId,
  Stock,
  StorageBinId,
  Unit: range.find(([id]) => id === ProductId)?.[3],
  Batches: [],
  ...more,
});

/**
 * Products skip the two names in the tuple, which become ProductText records instead, one for each
 * language. Where a tuple ends without further fields, more is undefined and its spread adds
 * nothing. The bearing in the van has an entry with stock 0, which is not the same as no entry:
 * the van has a bin for it, but the bin is empty.
 */
export const products: Records = {
  Product: range.map(([ProductId, , , Unit, more]) => ({ ProductId, ExternalId: ProductId, Unit, ...more })),
  ProductText: range.flatMap(([ProductId, english, german]) =>
    text(english, german).map(name => ({
      ...name,
      ProductId,
      ProductTextId: `${ProductId}~${name.Language}`,
    })),
  ),
  StorageLocation: [
    { StorageLocationId: 'VAN-7', OrganizationId: NORTH, Title: "Van 7, Lena's" },
    { StorageLocationId: 'MAIN-NORTH', OrganizationId: NORTH, Title: 'Main store Kiel' },
    { StorageLocationId: 'MAIN-SOUTH', OrganizationId: SOUTH, Title: 'Main store München' },
  ],
  ProductStock: [
    stock('VAN-7', 'SEAL-32', 3, 'A1'),
    stock('VAN-7', 'GASKET-SET', 2, 'A1'),
    stock('VAN-7', 'BEARING-6204', 0, 'A2'),
    stock('VAN-7', 'MOTOR-075', 1, 'C1', { SerialIds: ['M-51220'] }),
    stock('VAN-7', 'GLYCOL', 12, 'C2', {
      Batches: [
        { BatchId: 'G-24-07', Stock: 4, SerialIds: [] },
        { BatchId: 'G-25-02', Stock: 8, SerialIds: [] },
      ],
    }),
    stock('MAIN-NORTH', 'SEAL-32', 24, '04-11'),
    stock('MAIN-NORTH', 'BEARING-6204', 16, '04-12'),
    stock('MAIN-NORTH', 'PUMP-32', 2, '07-01'),
    stock('MAIN-NORTH', 'MOTOR-075', 2, '07-02', { SerialIds: ['M-51231', 'M-51232'] }),
    stock('MAIN-NORTH', 'FILTER-F7', 40, '09-03'),
    stock('MAIN-SOUTH', 'FILTER-F7', 18, '02-01'),
    stock('MAIN-SOUTH', 'GLYCOL', 60, '02-07'),
  ],
  Address: [
    {
      AddressId: 'DEPOT',
      Street: 'Hafenstraße',
      HouseNumber: '12',
      PostalCode: '24103',
      City: 'Kiel',
      Country: 'DE',
    },
  ],
  Tool: [
    {
      ToolId: 'LEAK-FINDER',
      ExternalId: 'T-0031',
      Title: text('Leak finder', 'Lecksuchgerät'),
      Descriptions: text('Hears leaks in pipes up to 2 m deep.', 'Hört Lecks in Rohren bis 2 m Tiefe.'),
      ActivityType: 'TOOL-HOURS',
      OrganizationIds: [NORTH],
      AddressId: 'DEPOT',
      Tags: ['Water', 'Measuring'],
    },
    {
      ToolId: 'VACUUM-PUMP',
      ExternalId: 'T-0044',
      Title: text('Vacuum pump', 'Vakuumpumpe'),
      Descriptions: text('For refrigerant circuits.', 'Für Kältekreisläufe.'),
      ActivityType: 'TOOL-HOURS',
      OrganizationIds: [NORTH, SOUTH],
      AddressId: 'DEPOT',
      Tags: ['Cooling'],
    },
  ],
};
