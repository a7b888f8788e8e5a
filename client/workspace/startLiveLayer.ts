import { ignoreFailure } from '#core/async.ts';
import { together } from '#core/listeners.ts';
import { useChat } from '#core/messages/chat.ts';
import { useSocial } from '#core/messages/social.ts';
import { useMusic } from '#core/music/music.ts';
import { startActivitySharing } from '#core/people/activitySharing.ts';
import { installAwayTracker } from '#core/people/awayTracker.ts';
import { useBlocks } from '#core/people/blocks.ts';
import { useBuzz } from '#core/people/buzz.ts';
import { hearVoicePresence } from '#core/people/voicePresence.ts';
import { useBots } from '#core/servers/bots.ts';
import { useEvents } from '#core/servers/events.ts';
import { useServers } from '#core/servers/servers.ts';
import { useSuggestions } from '#core/suggestions/suggestions.ts';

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
  const stops = [installAwayTracker(), startActivitySharing()];

  void loadServers();
  stops.push(
    useChat.subscribe(({ ready }, before) => {
      if (ready && !before.ready) void loadServers();
    }),
  );
  void useBlocks.getState().load();
  return together(stops);
}
