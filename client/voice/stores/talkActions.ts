import { useSettings } from '#core/settings/settings.ts';
import { sounds } from '#core/sounds/sounds.ts';
import type { TalkStore } from '../talk/rules.ts';
import type { Talk } from '../talk/talk.ts';
import type { TalkActions } from '../talk/talkState.ts';

type Current = { readonly talk: Talk | null };

/** What the user can do in a talk of either kind. Settings, mute and deafen also hold for the next one. */
export function talkActions(store: TalkStore, current: Current, maxVolume: 1 | 2): TalkActions {
  const get = store.getState;

  function watch(watchedScreenIds: readonly string[]) {
    store.setState({ watchedScreenIds });
    current.talk?.media.apply();
  }

  return {
    toggleMute() {
      const muted = !get().muted;
      store.setState({ muted });
      sounds[muted ? 'mute' : 'unmute']();
      current.talk?.applyOwnAudio();
    },
    toggleDeafen() {
      const deafened = !get().deafened;
      // Whoever hears nothing says nothing either, and speaks again only when they choose to.
      store.setState({ deafened, muted: deafened || get().muted });
      sounds[deafened ? 'deafen' : 'undeafen']();
      current.talk?.applyOwnAudio();
    },
    async toggleCamera() {
      await current.talk?.own.toggleCamera();
    },
    async flipCamera() {
      const facing = get().cameraFacing === 'user' ? 'environment' : 'user';
      if (get().cameraOn) await current.talk?.own.flipCamera(facing);
      else store.setState({ cameraFacing: facing });
    },
    async toggleScreen() {
      await current.talk?.own.toggleScreen();
    },
    async setScreenQuality(screenResolution, screenFps) {
      useSettings.getState().update({ screenResolution, screenFps });
      await current.talk?.own.applyScreenQuality();
    },
    async setCameraQuality(cameraResolution, cameraFps) {
      useSettings.getState().update({ cameraResolution, cameraFps });
      await current.talk?.own.applyCameraQuality();
    },
    watchScreenAudio: streamId => watch([...get().watchedScreenIds.filter(id => id !== streamId), streamId]),
    unwatchScreenAudio: streamId => watch(get().watchedScreenIds.filter(id => id !== streamId)),
    setUserVolume: (key, volume) =>
      useSettings.getState().setUserVolume(key, Math.min(maxVolume, Math.max(0, volume))),
    refreshUserAudio: userId => current.talk?.media.apply(userId),
    changeInputDevice: () => void current.talk?.reacquireMicrophone(),
    linkStats: connectionId => current.talk?.mesh.stats(connectionId) ?? null,
    diagnostics: () => current.talk?.mesh.diagnostics() ?? '',
  };
}
