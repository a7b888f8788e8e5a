/*
 * Sets the live stores going when the workspace mounts: the chat connection first, then the
 * listeners and first loads of the other stores. Nothing is awaited, so a slow or failing request
 * does not hold up the rest.
 */
import { ignoreFailure } from '../../core/async.ts';
import { together } from '../../core/listeners.ts';
import { useChat } from '../../core/live/chat.ts';
import { useEvents } from '../../core/live/events/events.ts';
import { useMusic } from '../../core/live/music/music.ts';
import { useServers } from '../../core/live/servers.ts';
import { useSocial } from '../../core/live/social.ts';
import { startActivitySharing } from '../../core/presence/activitySharing.ts';
import { installAwayTracker } from '../../core/presence/awayTracker.ts';
import { useBlocks } from '../../core/shared/blocks.ts';
import { useBots } from '../../core/shared/bots.ts';
import { useBuzz } from '../../core/shared/buzz.ts';
import { useSuggestions } from '../../core/shared/suggestions/suggestions.ts';
import { hearVoicePresence } from './servers/voicePresence.ts';

/**
 * A failure here is tolerable because the subscription below repeats the load.
 */
const loadServers = () =>
  ignoreFailure(useServers.getState().load(), 'they are loaded again when the live connection is up');

/**
 * Starts everything that the hub feeds, in this order. The stores wire themselves only once, so a second start does no
 * harm. Gives the function that ends what must not outlive the workspace.
 */
export function startLiveLayer(): () => void {
  void ignoreFailure(useChat.getState().init(), 'it goes on trying by itself');
  hearVoicePresence();
  useBuzz.getState().wire();
  useMusic.getState().initEvents();
  useSuggestions.getState().wire();
  useSocial.getState().wire();
  void useSocial.getState().load();
  useEvents.getState().wire();
  void useBots.getState().load();
  // Only what has to end with the workspace is collected here. The wired stores hand back nothing
  // to stop.
  const stops = [installAwayTracker(), startActivitySharing()];

  void loadServers();
  stops.push(
    useChat.subscribe(({ ready }, before) => {
      // Only the step from not ready to ready counts, so other changes in the chat store load
      // nothing. After a lost connection the same step comes again and refreshes the servers.
      if (ready && !before.ready) void loadServers();
    }),
  );
  void useBlocks.getState().load();
  // The subscription was pushed before this, so it ends together with the two trackers.
  return together(stops);
}
