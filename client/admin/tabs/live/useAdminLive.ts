/*
 * Loads the live snapshot and keeps reloading it, and adds up its public and private counts for
 * the views.
 */
import { useEffect } from 'react';
import type { AdminLiveSnapshot } from '#contract/installation/adminRecords.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { adminApi } from '../../adminApi.ts';
import type { AdminCall } from '../../session/adminSession.ts';

/** Polls what is happening on the installation while the page is visible. */
export function useAdminLive(peek: AdminCall, intervalMs: number) {
  const live = useLoaded('live', { load: () => peek(adminApi.adminLive) });
  const { reload } = live;
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    // Clearing the timer can't stop a reload already under way. This flag keeps that reload from
    // starting a new timer after the cleanup.
    let isShown = true;
    const wait = () => {
      if (isShown) timer = setTimeout(poll, intervalMs);
    };
    // The next wait starts only after the reload, so polls never overlap. A hidden page skips the
    // request but keeps the timer going.
    const poll = () => (document.hidden ? wait() : void reload().then(wait));
    wait();
    return () => {
      isShown = false;
      clearTimeout(timer);
    };
  }, [reload, intervalMs]);
  return live;
}

type WithPeople = { readonly people: readonly unknown[] };
const countPeople = (rooms: readonly WithPeople[]) =>
  rooms.reduce((sum, { people }) => sum + people.length, 0);

/**
 * Private people are added as plain numbers, because the snapshot doesn't list them.
 */
export const getLiveSums = (live: AdminLiveSnapshot) => ({
  inVoice: countPeople(live.voice) + live.privateVoice.people,
  inRooms: countPeople(live.rooms) + live.inMyRooms,
  messages: live.messagesLastHour + live.directMessagesLastHour,
});
