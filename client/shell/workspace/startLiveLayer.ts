import { ignoreFailure } from '../../core/async.ts';
import { useChat } from '../../core/live/chat.ts';
import { useMusic } from '../../core/live/music.ts';
import { useServers } from '../../core/live/servers.ts';
import { useSocial } from '../../core/live/social.ts';
import { hearVoicePresence } from './state/voicePresence.ts';

const loadServers = () =>
  ignoreFailure(useServers.getState().load(), 'they are loaded again when the live connection is up');

/**
 * Starts everything that the hub feeds, in this order. Each store wires itself only once, so a second start does no
 * harm. Gives the function that ends what must not outlive the workspace.
 */
export function startLiveLayer(): () => void {
  // A failed start goes on trying by itself.
  void ignoreFailure(useChat.getState().init(), 'the title bar and the composer tell of a lost connection');
  hearVoicePresence();
  useMusic.getState().initEvents();
  useSocial.getState().wire();
  void useSocial.getState().load();

  void loadServers();
  return useChat.subscribe(({ ready }, before) => {
    if (ready && !before.ready) void loadServers();
  });
}
