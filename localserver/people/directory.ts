/*
 * Adds accounts to the database and finds them by id or user name. The lookups differ in how they
 * fail: an unknown id becomes a 404 for the client, `findByName` returns undefined, and
 * `getAccountByName` throws an ordinary error. Full accounts stay on the server side, and
 * `toPublicUser` makes the reduced form for others.
 */
import { randomUUID } from 'node:crypto';
import type { OwnProfileExtras } from '#contract/people/profiles.ts';
import type { PublicUser, User } from '#contract/people/session.ts';
import { Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import type { Account } from './accounts.ts';
import { createWrongAttempts } from './wrongAttempts.ts';

/**
 * New accounts take these in turn by the number of existing accounts. With eight colors, the ninth
 * account (8 % 8 = 0) gets the first one again.
 */
const ACCENTS = ['#d9704a', '#3f8f6a', '#6a5bb0', '#d99a3a', '#4a9b8f', '#c65670', '#6f9fc6', '#a8527e'];

/**
 * All new accounts start with this same object. Replace an account's `extras` as a whole, because
 * writing into it would change them for everyone who still has the default.
 */
const noExtras: OwnProfileExtras = {
  bannerPreset: null,
  themeSongUrl: null,
  themeSongTitle: null,
  nowType: null,
  nowText: null,
  mood: null,
};

type NewAccount = Pick<User, 'userName' | 'email'> &
  Partial<User> &
  Partial<Pick<Account, 'createdAt' | 'request'>> & { readonly passwordHash: string };

/** Creates an account. The first person in an installation becomes its owner. */
export function addAccount(
  database: Database,
  { passwordHash, createdAt = new Date().toISOString(), request = null, ...given }: NewAccount,
): Account {
  // Bots don't count, so the first human becomes the owner even if bots were added earlier. In an
  // empty installation, `every` is true for no accounts at all.
  const isFirst = !given.isBot && [...database.accounts.values()].every(({ profile }) => profile.isBot);
  // `given` is spread last, so a caller can override any default, including the id and role. The
  // account's id is then taken from the finished profile, which keeps the two equal.
  const profile: User = {
    id: randomUUID(),
    displayName: given.userName,
    avatarUrl: null,
    bannerUrl: null,
    nameplateUrl: null,
    accentColor: ACCENTS[database.accounts.size % ACCENTS.length] ?? '#d9704a',
    bannerColor: null,
    customStatus: null,
    badgeText: null,
    badgeIcon: null,
    badgeColor: null,
    isBot: false,
    emailVerified: true,
    status: 'online',
    role: isFirst ? 'Owner' : 'Member',
    ...given,
  };
  const account: Account = {
    id: profile.id,
    profile,
    passwordHash,
    secondFactor: null,
    createdAt,
    lastSignInAt: null,
    lastSeenAt: null,
    isDisabled: false,
    invitedById: null,
    request,
    wrongUnlocks: createWrongAttempts(),
    admitted: true,
    readUpTo: new Map(),
    readAt: new Map(),
    muted: new Set(),
    friends: new Set(),
    requestedBy: new Set(),
    blocked: new Set(),
    sharing: { enabled: true, friends: true, serverIds: [] },
    played: new Map(),
    character: null,
    extras: noExtras,
    notes: [],
    saved: new Set(),
    storeAlerts: new Set(),
  };
  database.accounts.set(profile.id, account);
  return account;
}

export function findByName({ accounts }: Database, userName: string): Account | undefined {
  // Spaces around the name and capitals don't matter: ' Sam ' finds 'sam'.
  const wanted = userName.trim().toLowerCase();
  return [...accounts.values()].find(({ profile }) => profile.userName.toLowerCase() === wanted);
}

/** Only use this for names that are known to exist. */
export function getAccountByName(database: Database, userName: string): Account {
  const account = findByName(database, userName);
  if (!account) throw new Error(`Nobody is called ${userName}.`);
  return account;
}

export function getAccount({ accounts }: Database, userId: string): Account {
  const account = accounts.get(userId);
  if (!account) throw new Refusal(404, 'That person does not exist.');
  return account;
}

/** Returns what everyone can see about a person. */
export function toPublicUser({ profile }: Account): PublicUser {
  // Names the private fields to leave out. A field that is added to `User` becomes public unless
  // it is also listed here.
  const { email, emailVerified, status, role, ...person } = profile;
  return person;
}
