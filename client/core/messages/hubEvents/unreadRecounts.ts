import { subscribeHubEvents } from '../../hub/subscribeHubEvents.ts';
import { combineStops } from '../../listeners.ts';
import { blocks } from '../../people/blocks.ts';
import type { ChatParts } from '../chatState.ts';
import { useSocial } from '../social.ts';

/** How often the counts are checked while something is unread. It may have been deleted, or read on another device. */
const RECOUNT_EVERY_MS = 60_000;

/** Requests the unread counts again after changes that this page can't count itself. Returns a function that stops it. */
export function startUnreadRecounts({ get }: ChatParts): () => void {
  const recount = () => void get().seedUnread();
  // Unread messages in a deleted channel could never be read. A channel that the user can see again may have unread messages.
  const stopEvents = subscribeHubEvents({
    ChannelsChanged: recount,
    ServersChanged: recount,
    RolesChanged: recount,
  });
  // Messages of blocked people don't count.
  const stopBlocks = blocks.store.subscribe(
    ({ data = [] }, { data: before = [] }) => data.length !== before.length && recount(),
  );
  const hasUnread = () =>
    [get().unread, useSocial.getState().unread].some(unread => Object.values(unread).some(Boolean));
  const interval = setInterval(() => {
    if (!document.hidden && hasUnread()) recount();
  }, RECOUNT_EVERY_MS);
  return combineStops([stopEvents, stopBlocks, () => clearInterval(interval)]);
}
