import { persistDrafts } from '#chat/drafts/persistDrafts.ts';
import { stopHub } from '#core/hub/chatHub.ts';
import { subscribeHubEvents } from '#core/hub/subscribeHubEvents.ts';
import { combineStops } from '#core/listeners.ts';
import { useChat } from '#core/messages/chat.ts';
import { conversations } from '#core/messages/conversations.ts';
import { useSocial } from '#core/messages/social.ts';
import { useMusic } from '#core/music/music.ts';
import { emitWindowEvent } from '#core/page/windowEvents.ts';
import { startAwayTracker } from '#core/people/awayTracker.ts';
import { blocks } from '#core/people/blocks.ts';
import { useBuzz } from '#core/people/buzz.ts';
import { startFriends } from '#core/people/friends.ts';
import { usePresence } from '#core/people/presence.ts';
import { useVoicePresence } from '#core/people/voicePresence.ts';
import { bots } from '#core/servers/bots.ts';
import { useServerLists } from '#core/servers/serverLists.ts';
import { serverList } from '#core/servers/servers.ts';
import { useAuth } from '#core/session/auth.ts';
import { followUser } from '#core/session/followUser.ts';
import { startMutedSync } from '#core/settings/mutedSync.ts';
import { startIdeas } from '#core/suggestions/suggestions.ts';
import { startVoice } from '#voice/stores/startVoice.ts';
import { holdUpdates } from './holdUpdates.ts';

/** Passes hub events on to parts of the page that have no store of their own. */
const forwardEvents = () =>
  subscribeHubEvents({
    CharacterChanged(userId) {
      if (userId === useAuth.getState().user?.id) emitWindowEvent('quorvel:character-refresh');
    },
    AnnouncementChanged: () => void emitWindowEvent('quorvel:announcement'),
  });

/**
 * Everything that receives hub events. Each function subscribes and returns a function that unsubscribes. The server sends
 * who is online as soon as the hub connects, so the stores for that come before the chat, which starts the hub.
 */
const STARTS: readonly (() => () => void)[] = [
  () => usePresence.getState().start(),
  () => useVoicePresence.getState().start(),
  startVoice,
  holdUpdates,
  forwardEvents,
  followUser,
  () => useChat.getState().start(),
  startMutedSync,
  () => useBuzz.getState().start(),
  () => useMusic.getState().start(),
  startIdeas,
  conversations.start,
  () => useSocial.getState().start(),
  startFriends,
  persistDrafts,
  blocks.start,
  bots.start,
  startAwayTracker,
  serverList.start,
  () => useServerLists.getState().start(),
];

/**
 * Starts the client for a signed-in user, in the order of `STARTS`. Returns a function that stops it. After
 * that, the client can start again with a new connection: the server only sends who is online and in voice
 * channels to new connections.
 */
export function startClient(): () => void {
  return combineStops([...STARTS.map(start => start()), () => void stopHub()]);
}
