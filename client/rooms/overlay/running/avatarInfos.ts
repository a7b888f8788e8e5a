/*
 * Combines the voice store and the known people into what the scene shows for an avatar.
 * `createAvatarInfos` keeps the results by user ID, and calls `getInfo` only for users who aren't
 * cached.
 */
import type { People } from '#chat/people.ts';
import { useVoice } from '#voice/stores/voice.ts';
import { isHeardSpeaking } from '#voice/talk/talkState.ts';
import type { AvatarUserInfo } from '../../scene/loungeScene.ts';

function getInfo(userId: string, ownId: string, people: People): AvatarUserInfo {
  const { peers, screenStreams, screenOn, speaking, muted, deafened } = useVoice.getState();
  const isOwn = userId === ownId;
  // A user can have several connections. Mute, deafen and speaking come from the first one, but a
  // shared screen counts on any of them.
  const links = Object.entries(peers).filter(([, peer]) => peer.userId === userId);
  const [, peer] = links[0] ?? [];
  const sound = isOwn ? { muted, deafened } : peer;
  const person = people.get(userId);
  return {
    displayName: person?.displayName ?? (isOwn ? 'You' : 'Member'),
    accentColor: person?.accentColor ?? null,
    speaking: isOwn ? speaking : peer !== undefined && isHeardSpeaking(peer),
    muted: sound?.muted ?? false,
    deafened: sound?.deafened ?? false,
    sharingScreen: (isOwn && screenOn) || links.some(([connectionId]) => screenStreams[connectionId]),
  };
}

/**
 * Returns a function that finds the name, colour and voice state of a person. The scene calls it on every frame, so the
 * results are cached until something changes.
 */
export function createAvatarInfos(ownId: string, people: () => People): (userId: string) => AvatarUserInfo {
  const infos = new Map<string, AvatarUserInfo>();
  let from: readonly unknown[] = [];
  return userId => {
    const now = [useVoice.getState(), people()];
    // Compares by identity, so `people` has to return the same map until something changes. A new
    // map on each call would empty the cache every time.
    if (now.some((part, index) => part !== from[index])) infos.clear();
    from = now;
    const info = infos.get(userId) ?? getInfo(userId, ownId, people());
    infos.set(userId, info);
    return info;
  };
}
