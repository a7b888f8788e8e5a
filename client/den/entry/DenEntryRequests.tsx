/*
 * Follows the entry requests for the user's den while the chat is connected, and shows them in a
 * notice. `followVisitors` delivers the list into state; from there it feeds both the notice and
 * the count in the room store. Answers go back to the server as a command.
 */
import { useEffect, useRef, useState } from 'react';
import type { DenEntryRequest } from '#contract/places/dens.ts';
import { useAction } from '#core/actions/useAction.ts';
import { command } from '#core/hub/commands.ts';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { useChat } from '#core/messages/chat.ts';
import { useRoom } from '#core/navigation/room.ts';
import { NO_CONTACT } from './denEntry.ts';
import { followVisitors, type VisitorsAtDoor } from './followVisitors.ts';

const AtYourDoor = lazyComponent(() => import('./AtYourDoor.tsx'));

const respond = command('RespondDenEntry');

/**
 * One shared array, so that clearing an already empty list doesn't cause another render.
 */
const NOBODY: readonly DenEntryRequest[] = [];

/** Lists the people who ask to enter the user's den, whichever screen is open. */
export function DenEntryRequests({ userId }: { userId: string }) {
  const isConnected = useChat(state => state.connected);
  const [waiting, setWaiting] = useState(NOBODY);
  const { busy, error, setOutcome, run } = useAction();
  // Keeps the current follower within reach of `retry`, which runs outside the effect.
  const door = useRef<VisitorsAtDoor>(null);

  useEffect(() => {
    if (!isConnected) return;
    // Clear the last error: visitors who have been waiting since the connection dropped can be answered again.
    setOutcome(null);
    const visitors = followVisitors(userId, setWaiting);
    door.current = visitors;
    return () => {
      // Stops the follower before clearing, so the list of an old connection or user doesn't
      // linger.
      visitors.stop();
      setWaiting(NOBODY);
    };
  }, [isConnected, userId, setOutcome]);
  useEffect(() => {
    useRoom.setState({ entryRequestCount: waiting.length });
    // Resets the count on unmount too, so other readers of the store don't keep an old number.
    return () => useRoom.setState({ entryRequestCount: 0 });
  }, [waiting]);

  const answer = (requestId: DenEntryRequest['id'], allow: boolean) =>
    run({ errorText: NO_CONTACT }, () => respond(requestId, allow));
  async function retry() {
    // The error is cleared only after loading finishes; if loading throws, it stays.
    await door.current?.load();
    setOutcome(null);
  }

  // An error keeps the notice open even when nobody is waiting, so that the user can read it and
  // retry.
  if (!isConnected || (waiting.length === 0 && !error)) return null;
  return <AtYourDoor waiting={waiting} error={error} busy={busy} onAnswer={answer} onRetry={retry} />;
}
