/*
 * Handles what signed-in people do with their own account: profile, e-mail address, password,
 * muted chats and unread counts. Each handler checks the request body first and then changes the
 * account in memory. Codes are tied to a key: a sending handler and its confirming handler must
 * build the same one, or the code won't be found. A first address can be set directly, but
 * replacing one goes through a request and a confirmation.
 */
import type { accountEndpoints } from '#contract/people/account.ts';
import type { User } from '#contract/people/session.ts';
import { type Check, color, filled, list, optional, record, text } from '#rules/checks.ts';
import { ownUpload, Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { logEvent } from '../installation/record/auditLog.ts';
import { countUnread } from '../messages/readMarks.ts';
import { getVisibleChannelIds } from '../places/membership.ts';
import type { Handlers } from '../web/handlers.ts';
import type { Account } from './accounts.ts';
import { hashPassword, passwordMatches } from './passwords.ts';
import { checkPassword, redeemCode, sendCode, setPassword } from './tokens.ts';

/** Saves the changes and notifies all clients, since any of them may show this person. */
function changeProfile(database: Database, account: Account, changes: Partial<User>): User {
  // Puts a new object in place of the old one, so a profile that was read earlier keeps its old
  // values. The change is stored before the event goes out, so clients that respond by loading the
  // directory get the new data.
  account.profile = { ...account.profile, ...changes };
  database.hub.sendToEveryone('DirectoryChanged');
  return account.profile;
}

/**
 * Chats with nothing unread are left out: counts of 3 and 0 for two chats give a record with one
 * entry. A missing id therefore means zero.
 */
function unreadCounts(
  database: Database,
  account: Account,
  chatIds: Iterable<string>,
): Record<string, number> {
  const counts = [...chatIds].map(id => [id, countUnread(database, account, id)] as const);
  return Object.fromEntries(counts.filter(([, count]) => count > 0));
}

/** A code only verifies the address it was sent to, not one that was entered later. */
const getVerificationKey = ({ id, profile }: Account) => `verify:${id}:${profile.email}`;

/** Accepts an emoji or an uploaded picture. */
const badgeIconCheck: Check<string> = (value, name) =>
  (/[/:]/.test(`${value}`) ? ownUpload : text(32))(value, name);

export const accountHandlers = {
  me: ({ user }) => user.profile,

  updateProfile({ database, user, body }) {
    // These three fields are separated from the rest because an empty text doesn't reset them to
    // null. For a display name or accent color, it leaves the old value in place.
    const { displayName, email, accentColor, ...clearable } = body(
      record({
        displayName: optional(filled(64, 'Enter a display name.')),
        email: optional(text()),
        accentColor: optional(color),
        avatarUrl: optional(ownUpload),
        bannerUrl: optional(ownUpload),
        nameplateUrl: optional(ownUpload),
        customStatus: optional(text(128)),
        badgeText: optional(text(32)),
        badgeIcon: optional(badgeIconCheck),
        badgeColor: optional(color),
      }),
    );
    const currentEmail = user.profile.email;
    // A change of capitals alone doesn't count as a new address, so it is saved without a code and
    // the address stays verified.
    const isNewEmail = email !== undefined && email.toLowerCase() !== currentEmail.toLowerCase();
    // If the account already has an e-mail address, changing it takes a code.
    if (isNewEmail && currentEmail) throw new Refusal(400, 'Confirm your new email address with a code.');
    return changeProfile(database, user, {
      ...(displayName && { displayName }),
      ...(accentColor && { accentColor }),
      ...(email !== undefined && { email }),
      ...(isNewEmail && { emailVerified: false }),
      // An empty text clears the field.
      ...Object.fromEntries(Object.entries(clearable).map(([name, value]) => [name, value || null])),
    });
  },

  sendVerification({ database, user }) {
    sendCode(database, user.profile.email, getVerificationKey(user), 'Your Quorvel code');
  },

  // `redeemCode` has to throw for a wrong code, since no result is checked before the flag is set.
  // Other people's clients aren't notified, and `toPublicUser` leaves this flag out anyway.
  verifyEmail({ database, user, body }) {
    redeemCode(database, getVerificationKey(user), body(record({ code: text() })).code);
    user.profile = { ...user.profile, emailVerified: true };
  },

  // The new address waits in `emailChanges` and the profile keeps the old one until the code is
  // confirmed. Asking again replaces the waiting address.
  requestEmailChange({ database, user, body }) {
    const { email } = body(record({ email: text() }));
    if (!email.includes('@')) throw new Refusal(400, 'Enter an email address.');
    database.signIn.emailChanges.set(user.id, email);
    sendCode(database, email, `email:${user.id}`, 'Your Quorvel code');
  },

  confirmEmailChange({ database, user, body }) {
    redeemCode(database, `email:${user.id}`, body(record({ code: text() })).code);
    const email = database.signIn.emailChanges.get(user.id) ?? user.profile.email;
    user.profile = { ...user.profile, email, emailVerified: true };
    return user.profile;
  },

  async changePassword({ database, user, client, body }) {
    const given = body(record({ currentPassword: text(), newPassword: text() }));
    // Hashing takes time, so it happens before the current password is checked. After that check
    // nothing is awaited, so no other request can change the account before the new hash is
    // stored.
    const passwordHash = await hashPassword(given.newPassword);
    if (!(await passwordMatches(given.currentPassword, user))) {
      throw new Refusal(401, 'Your current password is incorrect.');
    }
    // Comes after the check of the current password, so someone who gets that wrong receives the
    // 401 whatever new password they chose.
    checkPassword(given.newPassword);
    setPassword(database, user, passwordHash);
    logEvent(database, 'auth.password_changed', { actor: user, client });
  },

  muted: ({ user }) => [...user.muted],

  setMuted({ user, body }) {
    // Replaces the whole set, so clients must send every muted id, not just the new one. An empty
    // list unmutes everything.
    user.muted = new Set(body(record({ ids: list(text()) })).ids);
  },

  getUnread({ database, user }) {
    // Goes through all servers, not just those the person has joined, and leaves it to
    // `getVisibleChannelIds` to decide which channels count.
    const channelIds = [...database.servers.values()].flatMap(server =>
      getVisibleChannelIds(server, user.id),
    );
    const conversations = [...database.conversations.values()].filter(({ people }) =>
      people.includes(user.id),
    );
    const conversationIds = conversations.map(({ id }) => id);
    return {
      channels: unreadCounts(database, user, channelIds),
      conversations: unreadCounts(database, user, conversationIds),
    };
  },
} satisfies Partial<Handlers<typeof accountEndpoints>>;
