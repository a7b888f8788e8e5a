import type { StreamKinds } from '#contract/voice/calls.ts';
import { isBlocked } from '#core/people/blocks.ts';
import { useSettings } from '#core/settings/settings.ts';
import { setOutputDevice } from '#core/sounds/play.ts';
import { sounds } from '#core/sounds/sounds.ts';
import { setBoostedVolume, stopBoost } from '../playback/boost.ts';
import { playRemoteAudio, releaseRemoteAudio } from '../playback/remoteAudio.ts';
import { createSoundboard } from '../playback/soundboard.ts';
import { streamVolumeKey, volumeCurve } from '../playback/volumes.ts';
import type { TalkRules, TalkStore } from './rules.ts';
import { type ByPeer, getScreenId } from './talkState.ts';

/** Streams from one peer, in the order in which they arrived, and the elements that play them. */
type Received = {
  readonly audio: Map<string, MediaStream>;
  readonly video: Map<string, MediaStream>;
  voice?: HTMLAudioElement;
  screenAudio?: HTMLAudioElement;
};

const getStreamId = ({ srcObject }: HTMLAudioElement) =>
  srcObject instanceof MediaStream ? srcObject.id : '';

/** Returns a map with this entry, or without it if `value` is undefined. If nothing changes, returns the same map. */
function setEntry<Value>(map: ByPeer<Value>, key: string, value: Value | undefined): ByPeer<Value> {
  if (map[key] === value) return map;
  const { [key]: _old, ...others } = map;
  return value === undefined ? others : { ...others, [key]: value };
}

/** Plays the voices and screens in a talk, and tells views which video is whose. */
export function createRemoteMedia(store: TalkStore, rules: TalkRules) {
  const received = new Map<string, Received>();
  /** The camera and screen that each user last announced. */
  const kinds = new Map<string, StreamKinds>();

  const getPeer = (connectionId: string) => store.getState().peers[connectionId];
  const getUserId = (connectionId: string) => getPeer(connectionId)?.userId ?? '';
  const getConnections = (userId: string) => [...received.keys()].filter(id => getUserId(id) === userId);

  const isMuted = (userId: string) => useSettings.getState().mutedUsers.includes(userId);
  const isSilenced = (userId: string) => store.getState().deafened || isMuted(userId);
  const soundboard = createSoundboard(isSilenced);

  function playChimes(before: StreamKinds, { userId, screenStreamId, cameraStreamId }: StreamKinds) {
    if (isMuted(userId) || isBlocked(userId)) return;
    if (!before.screenStreamId !== !screenStreamId)
      sounds[screenStreamId ? 'screenShareStart' : 'screenShareStop']();
    if (!before.cameraStreamId !== !cameraStreamId) sounds[cameraStreamId ? 'videoStart' : 'videoStop']();
  }

  function applyAudio(element: HTMLAudioElement, connectionId: string, isScreen: boolean) {
    const peer = getPeer(connectionId);
    const userId = peer?.userId ?? '';
    const { watchedScreenIds } = store.getState();
    const { userVolumes } = useSettings.getState();
    const isUnheard = isScreen
      ? !watchedScreenIds.includes(getScreenId(userId, getStreamId(element)))
      : peer !== undefined && rules.isSilent?.(peer) === true;
    element.muted = isSilenced(userId) || isUnheard;
    const volume = volumeCurve(userVolumes[isScreen ? streamVolumeKey(userId) : userId]);
    const nearness = isScreen ? 1 : (rules.nearness?.(userId) ?? 1);
    setBoostedVolume(element, Math.min(rules.maxVolume, volume) * nearness);
    void setOutputDevice(element);
  }

  function applyTo(connectionId: string) {
    const { voice, screenAudio } = received.get(connectionId) ?? {};
    if (voice) applyAudio(voice, connectionId, false);
    if (screenAudio) applyAudio(screenAudio, connectionId, true);
  }

  function play(element: HTMLAudioElement, stream: MediaStream, connectionId: string, isScreen: boolean) {
    if (element.srcObject !== stream) {
      element.pause();
      element.srcObject = stream;
    }
    applyAudio(element, connectionId, isScreen);
    playRemoteAudio(element);
  }

  /**
   * Plays everything that was received from a peer. The first audio stream is their voice, unless it was announced as
   * the sound of their screen.
   */
  function playAll(connectionId: string) {
    const media = received.get(connectionId);
    if (!media) return;
    const screenId = kinds.get(getUserId(connectionId))?.screenStreamId;
    [...media.audio.values()].forEach((stream, index) => {
      if (index === 0 && stream.id !== screenId) {
        media.voice ??= new Audio();
        play(media.voice, stream, connectionId, false);
      } else {
        media.screenAudio ??= new Audio();
        play(media.screenAudio, stream, connectionId, true);
      }
    });
  }

  function showVideo(connectionId: string) {
    const { cameraStreamId, screenStreamId } = kinds.get(getUserId(connectionId)) ?? {};
    const stream = (id: string | null | undefined) =>
      id ? received.get(connectionId)?.video.get(id) : undefined;
    const { videoStreams, screenStreams } = store.getState();
    store.setState({
      videoStreams: setEntry(videoStreams, connectionId, stream(cameraStreamId)),
      screenStreams: setEntry(screenStreams, connectionId, stream(screenStreamId)),
    });
  }

  function release(element: HTMLAudioElement | undefined) {
    if (!element) return;
    stopBoost(element);
    releaseRemoteAudio(element);
  }

  /** Call this when mutes or volumes have changed, for one user or for everyone. */
  function apply(userId?: string) {
    for (const id of userId === undefined ? received.keys() : getConnections(userId)) applyTo(id);
    soundboard.apply();
  }

  /** Applies changed settings immediately, even if they were changed in another window. */
  const unsubscribe = useSettings.subscribe((now, before) => {
    const isSame = (['mutedUsers', 'userVolumes', 'outputDeviceId'] as const).every(
      field => now[field] === before[field],
    );
    if (!isSame) apply();
  });

  function remove(connectionId: string) {
    const userId = getUserId(connectionId);
    const { peers } = store.getState();
    // Someone who comes back starts with their camera and screen off.
    if (!Object.keys(peers).some(id => id !== connectionId && getUserId(id) === userId)) kinds.delete(userId);
    const media = received.get(connectionId);
    received.delete(connectionId);
    release(media?.voice);
    release(media?.screenAudio);
    const { videoStreams, screenStreams } = store.getState();
    store.setState({
      videoStreams: setEntry(videoStreams, connectionId, undefined),
      screenStreams: setEntry(screenStreams, connectionId, undefined),
    });
  }

  return {
    add(connectionId: string, track: MediaStreamTrack, stream: MediaStream) {
      const media = received.get(connectionId) ?? { audio: new Map(), video: new Map() };
      received.set(connectionId, media);
      media[track.kind === 'audio' ? 'audio' : 'video'].set(stream.id, stream);
      if (track.kind === 'audio') playAll(connectionId);
      else showVideo(connectionId);
    },
    /** Call this when the link was replaced. The same streams will arrive again. */
    forgetStreams(connectionId: string) {
      received.get(connectionId)?.audio.clear();
      received.get(connectionId)?.video.clear();
    },
    remove,
    rename(oldId: string, newId: string) {
      const media = received.get(oldId);
      received.delete(oldId);
      if (media) received.set(newId, media);
    },
    handleVideoKinds(next: StreamKinds) {
      const { userId, screenStreamId } = next;
      const before = kinds.get(userId);
      kinds.set(userId, next);
      // No sound for the first message, because it only says what was already on.
      if (before) playChimes(before, next);
      const { watchedScreenIds } = store.getState();
      const screenId = getScreenId(userId, screenStreamId ?? '');
      const ended = getScreenId(userId, before?.screenStreamId ?? '');
      if (ended !== screenId && watchedScreenIds.includes(ended))
        store.setState({ watchedScreenIds: watchedScreenIds.filter(id => id !== ended) });
      // Send this again, because a server that has restarted no longer knows who is watching.
      else if (watchedScreenIds.includes(screenId)) rules.sendWatching?.(userId);
      for (const connectionId of getConnections(userId)) {
        showVideo(connectionId);
        playAll(connectionId);
      }
    },
    apply,
    playSoundboardUrl: soundboard.playSoundboardUrl,
    close() {
      unsubscribe();
      soundboard.close();
      [...received.keys()].forEach(remove);
    },
  };
}
