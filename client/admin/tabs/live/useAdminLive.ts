import { useEffect, useState } from 'react';
import type { AdminLiveSnapshot } from '#contract/installation/adminRecords.ts';
import { adminApi } from '../../adminApi.ts';
import type { AdminCall } from '../../session/adminSession.ts';
import { adminErrorText } from '../../words/formats.ts';

/** What happens on the installation right now, asked for again and again while the page is seen. */
export function useAdminLive(peek: AdminCall, intervalMs: number) {
  const [live, setLive] = useState<AdminLiveSnapshot>();
  const [error, setError] = useState('');
  useEffect(() => {
    let isShown = true;
    let timer: ReturnType<typeof setTimeout> | undefined;
    async function poll() {
      if (!document.hidden) {
        try {
          const snapshot = await peek(adminApi.adminLive);
          if (!isShown) return;
          if (snapshot) {
            setLive(snapshot);
            setError('');
          }
        } catch (failure) {
          if (!isShown) return;
          setError(adminErrorText(failure));
        }
      }
      timer = setTimeout(poll, intervalMs);
    }
    void poll();
    return () => {
      isShown = false;
      clearTimeout(timer);
    };
  }, [peek, intervalMs]);
  return { live, error };
}

type Peopled = { readonly people: readonly unknown[] };
const headCount = (places: readonly Peopled[]) => places.reduce((sum, { people }) => sum + people.length, 0);

/** The figures that stand for a whole snapshot. */
export const liveSums = (live: AdminLiveSnapshot) => ({
  inVoice: headCount(live.voice) + live.privateVoice.people,
  inRooms: headCount(live.rooms) + live.inMyRooms,
  messages: live.messagesLastHour + live.directMessagesLastHour,
});
