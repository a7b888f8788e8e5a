import { useEffect, useRef, useState } from 'react';
import { latestOnly } from '#core/async.ts';
import { type MicTestSession, openMicTest } from '#voice/microphone/micTest.ts';

/** The microphone test of the settings: it runs until it is stopped or the settings close. */
export function useMicTest(onOpened: () => void) {
  const [session, setSession] = useState<MicTestSession | null>(null);
  const running = useRef<MicTestSession>(null);
  /** Also while the microphone is still being opened. */
  const isWanted = useRef(false);
  const [hearsSelf, setHearsSelf] = useState(false);
  const [begin] = useState(latestOnly);

  function stop() {
    // Also ends the wait for a microphone that is being opened.
    begin();
    isWanted.current = false;
    running.current?.stop();
    running.current = null;
    setSession(null);
  }
  async function start() {
    stop();
    const isLatest = begin();
    isWanted.current = true;
    const opened = await openMicTest().catch(() => null);
    if (!isLatest()) return opened?.stop();
    if (!opened) return stop();
    running.current = opened;
    setSession(opened);
    onOpened();
  }
  useEffect(
    () => () => {
      begin();
      running.current?.stop();
    },
    [begin],
  );
  useEffect(() => session?.hear(hearsSelf), [session, hearsSelf]);
  return {
    /** Null while it does not run. */
    session,
    start,
    stop,
    /** After another device was chosen. */
    restart: () => isWanted.current && void start(),
    hearsSelf,
    setHearsSelf,
  };
}
