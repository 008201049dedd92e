import { Api } from '~/core/api';
import { downloadBeside, getBlob, oneByOne } from '~/core/blobs';
import { createCachedSelector, emptyRecord } from '~/core/cachedSelector';
import { createBlobKey } from '~/core/helpers/files';
import { distinct } from '~/core/helpers/lists';
import { searchFor } from '~/core/search';
import { createModel, type RootState, store } from '~/core/store';
import type { BlobEntry } from '~/platform';
import { type RecordOf, UserSelectionTypes } from '~/schema';

type User = RecordOf<'User'>;
type Users = Record<string, User>;
type Avatars = Record<string, BlobEntry>;

interface State {
  /** Users and their pictures, by e-mail address. */
  users: Users;
  avatars: Avatars;
}

const initialState: State = { users: {}, avatars: {} };

/** The user's colleagues. */
export const users = createModel({
  state: initialState,

  reducers: {
    setUsers: (state, users: Users) => ({ ...state, users }),
    setUsersAvatars: (state, avatars: Avatars) => ({ ...state, avatars: { ...state.avatars, ...avatars } }),
  },

  effects: dispatch => ({
    /** The pictures are loaded in the background, since they may have to be downloaded. */
    async getUsers(): Promise<void> {
      const found = await Api.get('User');
      if (!found) return;
      dispatch.users.setUsers(Object.fromEntries(found));
      const pictured = [...found.values()].filter(({ Settings }) => Settings?.HasImage);
      dispatch.users.getUsersAvatars(distinct(pictured.map(({ Email }) => Email)));
    },

    /** Loads the pictures that aren't in the store yet. Those on the device come at once. */
    async getUsersAvatars(emails: string[], { users }): Promise<void> {
      const missing = emails.filter(email => !users.avatars[email]);
      const stored: Avatars = {};
      async function read(email: string) {
        const avatar = await getBlob(toKey(email));
        if (avatar) stored[email] = avatar;
      }
      await Promise.all(missing.map(read));
      dispatch.users.setUsersAvatars(stored);
      await bringAvatars(missing.filter(email => !stored[email]));
    },
  }),
});

const bringAvatars = oneByOne(
  email => selectUserAvatar(store.getState(), email),
  async email => {
    const avatar = await downloadBeside(toKey(email));
    if (avatar) store.dispatch.users.setUsersAvatars({ [email]: avatar });
  },
);

const toKey = (email: string) => createBlobKey('Default', 'image.png', `USER/${email}/profile_picture`);

export const selectUser = ({ users }: RootState, email = ''): User => users.users[email] ?? emptyRecord;

/** A user's name, or the e-mail address as long as the name isn't known. */
export const getUserName = ({ FirstName, LastName, Email = '' }: User): string =>
  [FirstName, LastName].filter(Boolean).join(' ') || Email;

/** What stands for a user where there is no room for the name. */
export const getInitials = ({ FirstName = '', LastName = '', Email = '' }: User): string =>
  FirstName.charAt(0) + LastName.charAt(0) || Email.charAt(0).toUpperCase();

export const selectUserName = (state: RootState, email = ''): string =>
  getUserName({ Email: email, ...selectUser(state, email) });

export const selectUserAvatar = ({ users }: RootState, email = '') => users.avatars[email];

/**
 * The users that a picker offers: those who share an organisation with the current user, those who work on the
 * assignment (by default the selected one), or all. With `includeSelf` the current user comes first.
 */
export const selectUsers = createCachedSelector(
  (
    state,
    assignmentId: string = '',
    search: string = '',
    selectionType: string = '',
    includeSelf: boolean = false,
  ) => {
    const { byId, selectedId } = state.workOrderSchedulingAssignment;
    const id = assignmentId || selectedId;
    return [state.users.users, state.app.user, search, selectionType, includeSelf, id, byId[id]];
  },
  (users, self, search, selectionType, includeSelf, assignmentId, assignment) => {
    const isSelf = ({ Email }: User) => Email === self.Email;
    const isOffered = (user: User) => {
      if (selectionType === UserSelectionTypes.ORGANIZATION) {
        return !isSelf(user) && sharesOrganization(user, self);
      }
      if (selectionType === UserSelectionTypes.WOSA_CONTEXT && assignmentId) {
        const team = [assignment?.UserId, ...(assignment?.AdditionalUserIds ?? [])];
        return !isSelf(user) && team.includes(user.Email);
      }
      return !(includeSelf && isSelf(user));
    };
    const isFound = searchFor(search);
    const others = Object.values(users).filter(user => user.IsMobileUser && isOffered(user));
    return [...(includeSelf ? [self] : []), ...others].filter(({ FirstName = '', LastName = '', Email }) =>
      isFound(FirstName, LastName, Email),
    );
  },
);

const sharesOrganization = (one: User, other: User) =>
  one.MainOrganizationId === other.MainOrganizationId ||
  Boolean(one.Organizations?.some(id => other.Organizations?.includes(id)));
