/*
 * Defines who takes part in the demo: two organizations, three roles and the users, together with
 * the ids by which the other data refers to them. A user is identified by the email, and the same
 * constant serves as the user of a job's part and as the author of a comment or photo. A user
 * points to a role by its id as plain text, so the ids in the user list must match those given to
 * role. Two helpers fill in what users and roles have in common, and the entries state only what
 * differs.
 */
import { AuthTypes, EPERMISSION_LEVEL, type EPERMISSIONS_MOBILE, type RecordOf } from '~/schema';
import type { Records } from '../cloud';

/**
 * It also prefixes the storage locations of a user, as in BT-NORTH~VAN-7, whereas the stock and
 * location records keep organization and place in separate fields.
 */
export const NORTH = 'BT-NORTH';
export const SOUTH = 'BT-SOUTH';

export const LENA = 'lena.hofer@brunntal.example';
export const JONAS = 'jonas.weber@brunntal.example';
export const AYLIN = 'aylin.demir@brunntal.example';
/** The only user who logs in with single sign-on. */
export const NILS = 'nils.berg@brunntal.example';
export const CARMEN = 'carmen.ruiz@brunntal.example';
export const CAMILLE = 'camille.laurent@brunntal.example';
export const DAAN = 'daan.devries@brunntal.example';
export const RAFAEL = 'rafael.souza@brunntal.example';
/**
 * Her Organizations replace the default list of one, so she belongs to both NORTH and SOUTH, with
 * NORTH as her main one.
 */
export const MARTA = 'marta.nowak@brunntal.example';
/**
 * A user only as an author, for instance of the first comment on order 4711: the record is neither
 * a mobile user nor active.
 */
export const OFFICE = 'office@brunntal.example';

/** The password of all users. It protects only this demo. */
export const PASSWORD = 'pumps';

/**
 * Settings is taken out of the further fields so that it can be merged with the defaults. If it
 * stayed in more, the last spread would replace the whole object, and Lena's { HasImage: true }
 * would cost her the login type and both formats. With the merge, Nils changes only AuthType and
 * stays active. All other fields are replaced, not merged, so a list such as Organizations has to
 * be given in full.
 */
const person = (
  Email: string,
  FirstName: string,
  LastName: string,
  MainOrganizationId: string,
  Role: string,
  { Settings, ...more }: RecordOf<'User'> = {},
): RecordOf<'User'> => ({
  Email,
  FirstName,
  LastName,
  MainOrganizationId,
  Organizations: [MainOrganizationId],
  Roles: [{ RoleAssignmentId: Role }],
  IsMobileUser: true,
  Language: 'EN',
  StorageLocations: [],
  Settings: {
    IsUserActive: true,
    AuthType: AuthTypes.PASSWORD,
    DateFormat: 'DD.MM.YYYY',
    TimeFormat: 'HH:mm',
    ...Settings,
  },
  ...more,
});

/**
 * The type admits only known permission and level names, so a misspelt one fails to compile. At
 * run time each level name is looked up in the enum, and a permission that is left out gets no
 * entry. APPRENTICE ends up with three entries.
 */
const role = (
  RoleAssignmentId: string,
  Name: string,
  permissions: { [Name in keyof typeof EPERMISSIONS_MOBILE]?: keyof typeof EPERMISSION_LEVEL },
): RecordOf<'RoleAssignment'> => ({
  RoleAssignmentId,
  Name,
  Type: 'MOBILE',
  IsAdmin: false,
  Permissions: Object.entries(permissions).map(([Name, level]) => ({
    Name,
    Level: EPERMISSION_LEVEL[level],
  })),
});

/**
 * Without as const the levels would widen to string, and role wouldn't accept them. The team lead
 * spreads these nine permissions and adds five, so a change here reaches both roles.
 */
const technician = {
  INVENTORY: 'READ',
  TIMES: 'WRITE',
  MESSAGES: 'WRITE',
  ASSET_BROWSER: 'WRITE',
  CREATE_WORKORDER: 'WRITE',
  CREATE_TICKET: 'WRITE',
  REJECT_WORKORDER: 'WRITE',
  REASSIGN_WORKORDER: 'WRITE',
  TICKET_LIST: 'READ',
} as const;

/**
 * The four users who differ only in name and language come from a table. There as const keeps each
 * row a tuple, so that the callback can take it apart by position; all four belong to SOUTH.
 */
export const people: Records = {
  Organization: [
    {
      OrganizationId: NORTH,
      Name: 'Brunntal Building Services North',
      Address: {
        Street: 'Hafenstraße',
        StreetNumber: '12',
        PostalCode: '24103',
        City: 'Kiel',
        Country: 'DE',
      },
    },
    {
      OrganizationId: SOUTH,
      Name: 'Brunntal Building Services South',
      Address: { Street: 'Isarweg', StreetNumber: '3', PostalCode: '80331', City: 'München', Country: 'DE' },
    },
  ],
  RoleAssignment: [
    role('TECHNICIAN', 'Technician', technician),
    role('TEAM_LEAD', 'Team lead', {
      ...technician,
      TEAM_BACKLOG: 'READ',
      TEAM_BACKLOG_CREATE: 'WRITE',
      TEAM_BACKLOG_EDIT: 'WRITE',
      TEAM_BACKLOG_DELETE: 'DELETE',
      TEAM_BACKLOG_ADD_USER: 'WRITE',
    }),
    role('APPRENTICE', 'Apprentice', { TIMES: 'WRITE', MESSAGES: 'READ', ASSET_BROWSER: 'READ' }),
  ],
  User: [
    person(LENA, 'Lena', 'Hofer', NORTH, 'TECHNICIAN', {
      EmployeeId: '1041',
      StorageLocations: [`${NORTH}~VAN-7`, `${NORTH}~MAIN-NORTH`],
      Settings: { HasImage: true },
    }),
    person(JONAS, 'Jonas', 'Weber', NORTH, 'APPRENTICE', { Language: 'DE', Settings: { HasImage: true } }),
    person(AYLIN, 'Aylin', 'Demir', SOUTH, 'TECHNICIAN', {
      Language: 'DE',
      EmployeeId: '2007',
      StorageLocations: [`${SOUTH}~MAIN-SOUTH`],
    }),
    person(NILS, 'Nils', 'Berg', SOUTH, 'TECHNICIAN', { Settings: { AuthType: AuthTypes.OIDC } }),
    ...(
      [
        [CARMEN, 'Carmen', 'Ruiz', 'ES'],
        [CAMILLE, 'Camille', 'Laurent', 'FR'],
        [DAAN, 'Daan', 'de Vries', 'NL'],
        [RAFAEL, 'Rafael', 'Souza', 'PT'],
      ] as const
    ).map(([email, firstName, lastName, Language]) =>
      person(email, firstName, lastName, SOUTH, 'TECHNICIAN', {
        Language,
        StorageLocations: [`${SOUTH}~MAIN-SOUTH`],
      }),
    ),
    person(MARTA, 'Marta', 'Nowak', NORTH, 'TEAM_LEAD', { Organizations: [NORTH, SOUTH] }),
    person(OFFICE, 'Service', 'Office', NORTH, 'TECHNICIAN', {
      IsMobileUser: false,
      Settings: { IsUserActive: false },
    }),
  ],
};
