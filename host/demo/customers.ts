/*
 * Turns a list of sites into address and business partner records. A site yields two of each, one
 * for the building and one for its contact person, and the ids tie them together: a partner points
 * to the address under its own id, and the contact person names the building's partner as
 * employer. A caretaker is added by hand and shares the address of the waterworks' contact. The
 * sites are exported too, because jobs.ts finds the position of an order by comparing its address
 * id with theirs.
 */
import type { RecordOf } from '~/schema';
import type { Records } from '../cloud';
import { text } from './words';

/**
 * A customer with one building: address and customer are stored under its id, the contact person under the id
 * that `contactOf` gives.
 */
interface Site {
  id: string;
  name: string;
  street: string;
  houseNumber: string;
  postalCode: string;
  city: string;
  /**
   * Both values are plain numbers, so the compiler wouldn't notice if they were swapped.
   */
  position: [latitude: number, longitude: number];
  /**
   * The phone number goes into both addresses of the site. The last name also forms the contact's
   * mail address.
   */
  contact: [firstName: string, lastName: string, phone: string];
}

/**
 * `as const` keeps the ids as literals, so that `SiteId` becomes a union of them and a misspelt id
 * fails to compile. `satisfies` checks the shape without widening them to `string`.
 */
export const sites = [
  {
    id: 'TOWN-HALL',
    name: 'Lindholm Town Hall',
    street: 'Marktplatz',
    houseNumber: '1',
    postalCode: '24103',
    city: 'Kiel',
    position: [54.3233, 10.1394],
    contact: ['Petra', 'Voss', '+49 431 555 0101'],
  },
  {
    id: 'HOTEL',
    name: 'Hotel Seeblick',
    street: 'Strandweg',
    houseNumber: '14',
    postalCode: '24105',
    city: 'Kiel',
    position: [54.339, 10.153],
    contact: ['Ole', 'Matthiesen', '+49 431 555 0114'],
  },
  {
    id: 'SCHOOL',
    name: 'Harbour School',
    street: 'Schulstraße',
    houseNumber: '8',
    postalCode: '24143',
    city: 'Kiel',
    position: [54.313, 10.161],
    contact: ['Karin', 'Thomsen', '+49 431 555 0108'],
  },
  {
    id: 'WATERWORKS',
    name: 'Schwentine Waterworks',
    street: 'Am Wehr',
    houseNumber: '2a',
    postalCode: '24149',
    city: 'Kiel',
    position: [54.329, 10.185],
    contact: ['Hauke', 'Jansen', '+49 431 555 0122'],
  },
  {
    id: 'CLINIC',
    name: 'Isar Clinic',
    street: 'Klinikweg',
    houseNumber: '5',
    postalCode: '80331',
    city: 'München',
    position: [48.132, 11.575],
    contact: ['Resi', 'Huber', '+49 89 555 0105'],
  },
] as const satisfies Site[];

export type SiteId = (typeof sites)[number]['id'];
/**
 * `HOTEL` gives `HOTEL-CONTACT`, the id of both the person and the person's address.
 */
export const contactOf = (site: SiteId) => `${site}-CONTACT`;

/**
 * Used twice: in the caretaker's own record and in the relation that leads there from the
 * waterworks' contact.
 */
const CARETAKER = 'WATERWORKS-CARETAKER';

const addresses = sites.flatMap(({ id, contact, position, ...site }): RecordOf<'Address'>[] => {
  const place = {
    Street: site.street,
    HouseNumber: site.houseNumber,
    PostalCode: site.postalCode,
    City: site.city,
    Country: 'DE',
    Latitude: position[0],
    Longitude: position[1],
  };
  // `TOWN-HALL` gives a domain that begins with `town-hall`, shared by the building and its
  // contact.
  const domain = `${id.toLowerCase()}.example`;
  return [
    { ...place, AddressId: id, Email: `info@${domain}`, PhoneNumber: contact[2] },
    {
      ...place,
      AddressId: contactOf(id),
      Email: `${contact[1].toLowerCase()}@${domain}`,
      PhoneNumber: contact[2],
    },
  ];
});

/**
 * The five sites give ten partners, and the caretaker makes eleven. The role ids at the end are
 * the ones that relations between partners refer to, so a new role in a relation needs an entry
 * there.
 */
export const customers: Records = {
  Address: addresses,
  BusinessPartner: sites
    .flatMap(({ id, name, contact: [FirstName, LastName] }): RecordOf<'BusinessPartner'>[] => [
      {
        BusinessPartnerId: id,
        BusinessPartnerName: name,
        Addresses: [{ AddressId: id, AddressType: 'DEFAULT' }],
      },
      {
        BusinessPartnerId: contactOf(id),
        FirstName,
        LastName,
        Addresses: [{ AddressId: contactOf(id), AddressType: 'DEFAULT' }],
        BusinessPartners: [
          { BusinessPartnerId: id, BusinessPartnerRole: 'EMPLOYER' },
          ...(id === 'WATERWORKS' ? [{ BusinessPartnerId: CARETAKER, BusinessPartnerRole: 'JANITOR' }] : []),
        ],
      },
    ])
    .concat({
      BusinessPartnerId: CARETAKER,
      FirstName: 'Wiebke',
      LastName: 'Sommer',
      Addresses: [{ AddressId: contactOf('WATERWORKS'), AddressType: 'DEFAULT' }],
    }),
  BusinessPartnerRole: [
    { BusinessPartnerRoleId: 'EMPLOYER', Descriptions: text('Employer', 'Arbeitgeber') },
    { BusinessPartnerRoleId: 'BILL_TO', Descriptions: text('Invoice recipient', 'Rechnungsempfänger') },
    { BusinessPartnerRoleId: 'JANITOR', Descriptions: text('Caretaker', 'Hausmeister') },
  ],
};
