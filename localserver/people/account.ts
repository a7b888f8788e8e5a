import type { accountEndpoints } from '#contract/people/account.ts';
import type { User } from '#contract/people/session.ts';
import { filled, list, optional, ownUpload, Refusal, record, text } from '../checks.ts';
import type { Account, House } from '../house.ts';
import { channelIdsSeenBy } from '../places/membership.ts';
import { countUnread } from '../talk/readMarks.ts';
import type { Handlers } from '../web/handlers.ts';
import { hashPassword, passwordMatches } from './passwords.ts';
import { checkPassword, endAllSessions, redeemCode, sendCode } from './tokens.ts';

/** Stores the changes and tells everyone who shows this person. */
function changeProfile(house: House, account: Account, changes: Partial<User>): User {
  account.profile = { ...account.profile, ...changes };
  house.hub.tellEveryone('DirectoryChanged');
  return account.profile;
}

function unreadCounts(house: House, account: Account, placeIds: Iterable<string>): Record<string, number> {
  const counts = [...placeIds].map(id => [id, countUnread(house, account, id)] as const);
  return Object.fromEntries(counts.filter(([, count]) => count > 0));
}

/** A code proves only the address it was sent to, not one that was entered afterwards. */
const verificationOf = ({ id, profile }: Account) => `verify:${id}:${profile.email}`;

export const accountHandlers = {
  me: ({ user }) => user.profile,

  updateProfile({ house, user, body }) {
    const { displayName, email, accentColor, ...clearable } = body(
      record({
        displayName: optional(filled(64, 'Enter a display name.')),
        email: optional(text()),
        accentColor: optional(text(32)),
        avatarUrl: optional(ownUpload),
        bannerUrl: optional(ownUpload),
        nameplateUrl: optional(ownUpload),
        bannerColor: optional(text(32)),
        customStatus: optional(text(128)),
        badgeText: optional(text(32)),
        badgeIcon: optional(text(500)),
        badgeColor: optional(text(32)),
      }),
    );
    const known = user.profile.email;
    const isNewEmail = email !== undefined && email.toLowerCase() !== known.toLowerCase();
    // Otherwise this would be a way round the code.
    if (isNewEmail && known) throw new Refusal(400, 'Confirm your new email address with a code.');
    return changeProfile(house, user, {
      ...(displayName && { displayName }),
      ...(accentColor && { accentColor }),
      ...(email !== undefined && { email }),
      ...(isNewEmail && { emailVerified: false }),
      // An empty text clears the field.
      ...Object.fromEntries(Object.entries(clearable).map(([name, value]) => [name, value || null])),
    });
  },

  sendVerification({ house, user }) {
    sendCode(house, user.profile.email, verificationOf(user), 'Your Quorvel code');
  },

  verifyEmail({ house, user, body }) {
    redeemCode(house, verificationOf(user), body(record({ code: text() })).code);
    user.profile = { ...user.profile, emailVerified: true };
  },

  requestEmailChange({ house, user, body }) {
    const { email } = body(record({ email: text() }));
    if (!email.includes('@')) throw new Refusal(400, 'Enter an email address.');
    house.signIn.emailChanges.set(user.id, email);
    sendCode(house, email, `email:${user.id}`, 'Your Quorvel code');
  },

  confirmEmailChange({ house, user, body }) {
    redeemCode(house, `email:${user.id}`, body(record({ code: text() })).code);
    const email = house.signIn.emailChanges.get(user.id) ?? user.profile.email;
    user.profile = { ...user.profile, email, emailVerified: true };
    return user.profile;
  },

  async changePassword({ house, user, body }) {
    const given = body(record({ currentPassword: text(), newPassword: text() }));
    if (!(await passwordMatches(given.currentPassword, user.passwordHash))) {
      throw new Refusal(400, 'That is not your current password.');
    }
    checkPassword(given.newPassword);
    user.passwordHash = await hashPassword(given.newPassword);
    endAllSessions(house, user.id);
  },

  muted: ({ user }) => [...user.muted],

  setMuted({ user, body }) {
    user.muted = new Set(body(record({ ids: list(text()) })).ids);
  },

  getUnread({ house, user }) {
    const channelIds = [...house.servers.values()].flatMap(server => channelIdsSeenBy(server, user.id));
    const conversations = [...house.conversations.values()].filter(({ people }) => people.includes(user.id));
    const conversationIds = conversations.map(({ id }) => id);
    return {
      channels: unreadCounts(house, user, channelIds),
      conversations: unreadCounts(house, user, conversationIds),
    };
  },
} satisfies Partial<Handlers<typeof accountEndpoints>>;
