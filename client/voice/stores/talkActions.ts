import { useSettings } from '#core/settings/settings.ts';
import type { TalkRules, TalkStore } from '../talk/rules.ts';
import type { Talk } from '../talk/talk.ts';
import type { TalkActions } from '../talk/talkState.ts';
import { toggleMuteState } from './own/muteState.ts';

type Current = { readonly talk: Talk | null; readonly rules: TalkRules };

/** Actions that direct calls and voice channels have in common. Settings also apply to the next talk. */
export function createTalkActions(store: TalkStore, current: Current): TalkActions {
  const { session, maxVolume } = current.rules;
  const get = store.getState;

  function watch(watchedScreenIds: readonly string[]) {
    store.setState({ watchedScreenIds });
    current.talk?.media.apply();
  }

  return {
    toggleMute: () => toggleMuteState('muted', session),
    toggleDeafen: () => toggleMuteState('deafened', session),
    async toggleCamera(by) {
      await current.talk?.own.toggleCamera(by);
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
    watchScreenAudio: screenId => watch([...get().watchedScreenIds.filter(id => id !== screenId), screenId]),
    unwatchScreenAudio: screenId => watch(get().watchedScreenIds.filter(id => id !== screenId)),
    pick: picked => store.setState({ picked }),
    setUserVolume: (key, volume) =>
      useSettings.getState().setUserVolume(key, Math.min(maxVolume, Math.max(0, volume))),
    refreshUserAudio: userId => current.talk?.media.apply(userId),
    changeInputDevice: () => void current.talk?.reacquireMicrophone(),
    linkStats: connectionId => current.talk?.mesh.stats(connectionId) ?? null,
    diagnostics: () => current.talk?.mesh.diagnostics() ?? '',
  };
}
