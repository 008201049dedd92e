/*
 * Shows avatars, an address card and a customer card, which are given nothing but an email or an
 * id. What they show has to be in the store, so it is dispatched while the module loads, before
 * the first render.
 */
import { Avatar, BusinessPartnerCard } from '~/components';
import { AddressCard } from '~/components/cards/AddressCard';
import { store } from '~/core/store';
import { Example } from '../Example';

const people = [
  { Email: 'petra.wassermann@example.com', FirstName: 'Petra', LastName: 'Wassermann' },
  { Email: 'jonas.berg@example.com', FirstName: 'Jonas', LastName: 'Berg' },
  { Email: 'aylin.yilmaz@example.com', FirstName: 'Aylin', LastName: 'Yılmaz' },
];

// Turns the list into an object keyed by email, the same value that Avatar is given. Of two people
// with one email, the later would win.
store.dispatch.users.setUsers(Object.fromEntries(people.map(person => [person.Email, person])));
store.dispatch.address.setAddress({
  1: {
    AddressId: '1',
    Street: 'Donaudampfschifffahrtsstraße',
    HouseNumber: '112',
    City: 'Heidelberg',
    PostalCode: '69115',
    PhoneNumber: '+49 6221 5550',
    Email: 'office@pumpen-wassermann.example',
  },
});
// The partner holds no street of its own but refers to address 1, so the two ids have to stay the
// same.
store.dispatch.businessPartner.setBusinessPartner({
  1: {
    BusinessPartnerId: '1',
    BusinessPartnerName: 'Pumpen Wassermann',
    Addresses: [{ AddressId: '1', AddressType: 'DEFAULT' }],
  },
});

export default () => (
  <>
    <Example of="Avatars" inRow>
      {people.map(({ Email }) => (
        <Avatar key={Email} email={Email} size={40} />
      ))}
    </Example>
    <Example of="Address">
      <AddressCard addressId="1" showIcon />
    </Example>
    <Example of="Customer">
      <BusinessPartnerCard businessPartnerId="1" />
    </Example>
  </>
);
