/*
 * Handles requests to enter a den and the visits that follow from them. An entry in
 * database.denEntries starts as pending, and setStatus moves it on and tells both people. Access
 * isn't kept separately: getDenPeople works it out from the approved entries at each call, so
 * cancelling an entry takes the access away at once. endOldDenEntries depends on being called
 * repeatedly, because its calls are what move seenAt forward and delete entries.
 */
import { randomUUID } from 'node:crypto';
import type { Opaque } from '#contract/opaque.ts';
import type { DenEntryRequest, DenHubMethods } from '#contract/places/dens.ts';
import { flag, text } from '#rules/checks.ts';
import { opaqueId, Refusal } from '../checks.ts';
import type { Database } from '../database.ts';
import { type HubMethods, hubMethod } from '../hub/methods.ts';
import { type Account, isBlockBetween } from '../people/accounts.ts';
import { getAccount } from '../people/directory.ts';
import type { StoredDenEntry } from './stored.ts';

/**
 * How long the owner has to answer. No timer changes the status afterwards; isOpen compares the
 * time when someone asks.
 */
const ANSWER_TIMEOUT_MS = 60_000;
/** How long visitors can return to the same visit after their connection dropped. */
const VISIT_KEPT_MS = 60_000;

/**
 * An approved entry stays open whatever its expiresAt says, since the time limit is for the answer
 * and not for the visit. A request made at 12:00:00 stops being open at 12:01:00, though its
 * stored status still reads 'pending'.
 */
const isOpen = ({ status, expiresAt }: StoredDenEntry) =>
  status === 'approved' || (status === 'pending' && Date.parse(expiresAt) > Date.now());

/**
 * Builds what clients get to see. The visitor's name is looked up at each call, so a changed
 * display name shows up, while seenAt and isCounted stay on the server.
 */
const toEntryRequest = (
  database: Database,
  { id, ownerId, visitorId, status, expiresAt }: StoredDenEntry,
): DenEntryRequest => ({
  id,
  ownerId,
  visitorName: getAccount(database, visitorId).profile.displayName,
  status,
  expiresAt,
});

/**
 * Changes the stored entry first, so that the message built from it carries the new status.
 */
function setStatus(database: Database, entry: StoredDenEntry, status: DenEntryRequest['status']) {
  entry.status = status;
  const { ownerId, visitorId } = entry;
  database.hub.sendToPeople([ownerId, visitorId], 'DenEntryChanged', toEntryRequest(database, entry));
}

/** Ends someone's visit to a den, and cancels their open requests. */
export function endDenVisit(database: Database, ownerId: string, visitorId: string) {
  // Closed entries are skipped, so nobody hears of a cancellation for a request that was denied or
  // has run out.
  for (const entry of database.denEntries.values()) {
    if (entry.ownerId === ownerId && entry.visitorId === visitorId && isOpen(entry))
      setStatus(database, entry, 'cancelled');
  }
}

/** Returns the people who are allowed in a den now: its owner and everyone they let in. */
export const getDenPeople = ({ denEntries }: Database, ownerId: string): ReadonlySet<string> =>
  new Set([
    ownerId,
    ...[...denEntries.values()]
      .filter(one => one.ownerId === ownerId && one.status === 'approved')
      .map(({ visitorId }) => visitorId),
  ]);

export const isAllowedInDen = (database: Database, ownerId: string, userId: string): boolean =>
  getDenPeople(database, ownerId).has(userId);

/** Rejects everyone except the den's owner and the people they let in. */
export function checkDenAccess(database: Database, ownerId: string, { id }: Account) {
  if (!isAllowedInDen(database, ownerId, id)) throw new Refusal(403, 'Ask the owner to let you in.');
}

/** Ends and deletes the visits and requests of people who have been offline for too long. */
export function endOldDenEntries(database: Database, now: number) {
  // One person can have several connections. The set holds people, so one remaining connection is
  // enough to keep their visits.
  const connected = new Set([...database.hub.connections].map(({ userId }) => userId));
  for (const entry of database.denEntries.values()) {
    // With seenAt at 100,000, an offline visitor's entry survives a call at 160,000 and is deleted
    // by one at 160,001.
    if (connected.has(entry.visitorId)) entry.seenAt = now;
    else if (entry.seenAt + VISIT_KEPT_MS < now) {
      // Tells both people before the entry goes, because clients would otherwise go on showing an
      // open visit. Deleting the current key while looping over a Map doesn't disturb the rest of
      // the loop.
      if (isOpen(entry)) setStatus(database, entry, 'cancelled');
      database.denEntries.delete(entry.id);
    }
  }
}

function getDenEntry({ denEntries }: Database, id: Opaque, isAllowed: (entry: StoredDenEntry) => boolean) {
  const entry = denEntries.get(`${id}`);
  // A missing entry and someone else's entry get the same answer, so callers can't find out which
  // ids exist.
  if (!entry || !isAllowed(entry)) throw new Refusal(404, 'That request no longer exists.');
  return entry;
}

function requestEntry(database: Database, user: Account, ownerId: string): StoredDenEntry {
  const owner = getAccount(database, ownerId);
  if (owner === user) throw new Refusal(400, 'This is your own room.');
  if (owner.profile.isBot || isBlockBetween(owner, user))
    throw new Refusal(403, "You can't visit this room.");
  // Has to run before the new entry is stored, or it would cancel that one too. It leaves at most
  // one open entry per visitor and den, and asking again during an approved visit ends that visit.
  endDenVisit(database, ownerId, user.id);
  const entry: StoredDenEntry = {
    id: randomUUID(),
    ownerId,
    visitorId: user.id,
    expiresAt: new Date(Date.now() + ANSWER_TIMEOUT_MS).toISOString(),
    status: 'pending',
    isCounted: false,
    seenAt: Date.now(),
  };
  database.denEntries.set(entry.id, entry);
  // The status is pending already; this call is made for the message to the owner and the visitor.
  setStatus(database, entry, 'pending');
  return entry;
}

export const denEntryMethods = {
  RequestDenEntry: hubMethod([text()], ({ database, user }, ownerId) =>
    toEntryRequest(database, requestEntry(database, user, ownerId)),
  ),

  ResumeDenEntry: hubMethod([opaqueId], ({ database, user }, id) => {
    // Answers null instead of refusing when the entry is gone or belongs to someone else. A closed
    // entry that is still stored is returned with its status, so the client learns how it ended.
    const entry = database.denEntries.get(`${id}`);
    return entry?.visitorId === user.id ? toEntryRequest(database, entry) : null;
  }),

  CancelDenEntry: hubMethod([opaqueId], ({ database, user }, id) => {
    const entry = getDenEntry(database, id, ({ visitorId }) => visitorId === user.id);
    if (isOpen(entry)) setStatus(database, entry, 'cancelled');
  }),

  GetDenEntryRequests: hubMethod([], ({ database, user }) =>
    [...database.denEntries.values()]
      .filter(entry => entry.ownerId === user.id && entry.status === 'pending' && isOpen(entry))
      .map(entry => toEntryRequest(database, entry)),
  ),

  RespondDenEntry: hubMethod([opaqueId, flag], ({ database, user }, id, allow) => {
    const entry = getDenEntry(database, id, ({ ownerId }) => ownerId === user.id);
    // Both tests are needed: isOpen is also true for approved entries, and a request that ran out
    // still has the status 'pending'.
    if (entry.status !== 'pending' || !isOpen(entry))
      throw new Refusal(409, 'That request has already been answered or cancelled.');
    setStatus(database, entry, allow ? 'approved' : 'denied');
  }),
} satisfies Partial<HubMethods<DenHubMethods>>;
