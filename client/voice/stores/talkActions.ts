/*
 * Builds the user's controls for a talk on top of a store and its slot. Mute, deafen and pick only
 * write to the store, while camera, screen and audio actions go through the slot's current talk
 * and mostly do nothing if there is none. The slot comes through a function because `voice.ts`
 * creates it from the very store that holds these actions.
 */
import { useSettings } from '#core/settings/settings.ts';
import { sounds } from '#core/sounds/sounds.ts';
import type { TalkStore } from '../talk/rules.ts';
import type { TalkActions } from '../talk/talkState.ts';
import type { TalkSlot } from './talkSlot.ts';

/**
 * Actions that direct calls and voice channels have in common. Settings also apply to the next talk. The slot only has to
 * exist when an action is called.
 */
export function createTalkActions(store: TalkStore, getSlot: () => TalkSlot): TalkActions {
  const get = store.getState;

  function watch(watchedScreenIds: readonly string[]) {
    store.setState({ watchedScreenIds });
    getSlot().talk?.media.apply();
  }

  return {
    toggleMute() {
      const muted = !get().muted;
      store.setState({ muted });
      sounds[muted ? 'mute' : 'unmute']();
    },
    toggleDeafen() {
      const deafened = !get().deafened;
      // Deafening also mutes, but undeafening doesn't unmute.
      store.setState({ deafened, muted: deafened || get().muted });
      sounds[deafened ? 'deafen' : 'undeafen']();
    },
    async toggleCamera(by) {
      await getSlot().talk?.ownMedia.toggleCamera(by);
    },
    async flipCamera() {
      const facing = get().cameraFacing === 'user' ? 'environment' : 'user';
      // With the camera off there is no picture to switch, so only the choice is stored, and the
      // next flip starts from it.
      if (get().cameraOn) await getSlot().talk?.ownMedia.flipCamera(facing);
      else store.setState({ cameraFacing: facing });
    },
    async toggleScreen() {
      await getSlot().talk?.ownMedia.toggleScreen();
    },
    async setScreenQuality(screenResolution, screenFps) {
      useSettings.getState().update({ screenResolution, screenFps });
      await getSlot().talk?.ownMedia.applyScreenQuality();
    },
    async setCameraQuality(cameraResolution, cameraFps) {
      useSettings.getState().update({ cameraResolution, cameraFps });
      await getSlot().talk?.ownMedia.applyCameraQuality();
    },
    // Filtering first prevents duplicates and moves the screen to the end: watching `a` in `[a,
    // b]` gives `[b, a]`.
    watchScreenAudio: screenId => watch([...get().watchedScreenIds.filter(id => id !== screenId), screenId]),
    unwatchScreenAudio: screenId => watch(get().watchedScreenIds.filter(id => id !== screenId)),
    pick: picked => store.setState({ picked }),
    // The limit comes from the slot's rules, so this works without a talk. With a `maxVolume` of
    // 2, 3 is saved as 2 and -1 as 0.
    setUserVolume: (key, volume) =>
      useSettings.getState().setUserVolume(key, Math.min(getSlot().rules.maxVolume, Math.max(0, volume))),
    refreshUserAudio: userId => getSlot().talk?.media.apply(userId),
    changeInputDevice: () => void getSlot().talk?.reacquireMicrophone(),
    linkStats: connectionId => getSlot().talk?.mesh.stats(connectionId) ?? null,
    diagnostics: () => getSlot().talk?.mesh.diagnostics() ?? '',
  };
}
