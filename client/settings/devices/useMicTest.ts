import { useEffect, useRef, useState } from 'react';
import { createLatestCheck } from '#core/async.ts';
import { type MicTestSession, openMicTest } from '#voice/microphone/micTest.ts';

/** The microphone test in the settings. Runs until it is stopped or the settings close. */
export function useMicTest(onOpened: () => void) {
  const [session, setSession] = useState<MicTestSession | null>(null);
  const running = useRef<MicTestSession>(null);
  /** True while the test is on, even if the microphone is still opening. */
  const isRequested = useRef(false);
  const [hearsSelf, setHearsSelf] = useState(false);
  const [startAttempt] = useState(createLatestCheck);

  function stop() {
    // Also cancels a microphone that is still opening.
    startAttempt();
    isRequested.current = false;
    running.current?.stop();
    running.current = null;
    setSession(null);
  }
  async function start() {
    stop();
    const isLatest = startAttempt();
    isRequested.current = true;
    const opened = await openMicTest().catch(() => null);
    if (!isLatest()) return opened?.stop();
    if (!opened) return stop();
    running.current = opened;
    setSession(opened);
    onOpened();
  }
  useEffect(
    () => () => {
      startAttempt();
      running.current?.stop();
    },
    [startAttempt],
  );
  useEffect(() => session?.playBack(hearsSelf), [session, hearsSelf]);
  return {
    /** Null if the test isn't running. */
    session,
    start,
    stop,
    /** Call this after another device was chosen. */
    restart: () => isRequested.current && void start(),
    hearsSelf,
    setHearsSelf,
  };
}
