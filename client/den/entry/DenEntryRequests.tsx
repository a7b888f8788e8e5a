import { useEffect, useRef, useState } from 'react';
import type { DenEntryRequest } from '#contract/places/dens.ts';
import { getHub } from '#core/hub/chatHub.ts';
import { answered } from '#core/hub/supervision.ts';
import { lazyComponent } from '#core/lazyComponent.ts';
import { useChat } from '#core/messages/chat.ts';
import { useRoom } from '#core/navigation/room.ts';
import { denEntryErrorText } from './denEntry.ts';
import { followVisitors, type VisitorsAtDoor } from './followVisitors.ts';

const AtYourDoor = lazyComponent(() => import('./AtYourDoor.tsx'));

const NOBODY: readonly DenEntryRequest[] = [];

/** Whoever asks to enter the user's den, wherever the user is. */
export function DenEntryRequests({ userId }: { userId: string }) {
  const isConnected = useChat(state => state.connected);
  const [waiting, setWaiting] = useState(NOBODY);
  const [error, setError] = useState('');
  const [isAnswering, setAnswering] = useState(false);
  const door = useRef<VisitorsAtDoor>(null);

  useEffect(() => {
    if (!isConnected) return;
    const visitors = followVisitors(userId, setWaiting);
    door.current = visitors;
    return () => {
      visitors.stop();
      setWaiting(NOBODY);
    };
  }, [isConnected, userId]);
  useEffect(() => {
    useRoom.setState({ entryRequestCount: waiting.length });
    return () => useRoom.setState({ entryRequestCount: 0 });
  }, [waiting]);

  async function answer(requestId: string, allow: boolean) {
    setAnswering(true);
    setError('');
    try {
      await answered(getHub().invoke('RespondDenEntry', requestId, allow));
    } catch (failure) {
      setError(denEntryErrorText(failure));
    }
    setAnswering(false);
  }
  function retry() {
    setError('');
    door.current?.load();
  }

  if (!isConnected || (waiting.length === 0 && !error)) return null;
  return <AtYourDoor waiting={waiting} error={error} busy={isAnswering} onAnswer={answer} onRetry={retry} />;
}
