import { useEffect } from 'react';
import type { AdminLiveSnapshot } from '#contract/installation/adminRecords.ts';
import { useLoaded } from '#core/asking/useLoaded.ts';
import { adminApi } from '../../adminApi.ts';
import type { AdminCall } from '../../session/adminSession.ts';

/** What happens on the installation right now, asked for again and again while the page is seen. */
export function useAdminLive(peek: AdminCall, intervalMs: number) {
  const live = useLoaded('live', { load: () => peek(adminApi.adminLive) });
  const { reload } = live;
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    let isShown = true;
    const wait = () => {
      if (isShown) timer = setTimeout(poll, intervalMs);
    };
    const poll = () => (document.hidden ? wait() : void reload().then(wait));
    wait();
    return () => {
      isShown = false;
      clearTimeout(timer);
    };
  }, [reload, intervalMs]);
  return live;
}

type Peopled = { readonly people: readonly unknown[] };
const headCount = (places: readonly Peopled[]) => places.reduce((sum, { people }) => sum + people.length, 0);

/** The figures that stand for a whole snapshot. */
export const liveSums = (live: AdminLiveSnapshot) => ({
  inVoice: headCount(live.voice) + live.privateVoice.people,
  inRooms: headCount(live.rooms) + live.inMyRooms,
  messages: live.messagesLastHour + live.directMessagesLastHour,
});
