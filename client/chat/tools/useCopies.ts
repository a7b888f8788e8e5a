import { useEffect, useRef, useState } from 'react';
import type { ChannelMessage } from '#contract/chat/messages.ts';
import type { RetryOptions } from '#core/hub/retryUntilAnswered.ts';
import type { LoadedData } from '#core/loading/useLoaded.ts';
import { followCopies } from '#core/messages/followCopies.ts';
import { channelChanges } from '#core/messages/messageChanges.ts';

/** Loads the messages. To keep trying after a failure, pass the options on to `retryUntilAnswered`. */
type Loading = (tries: RetryOptions) => Promise<readonly ChannelMessage[]>;

type Copies = Pick<LoadedData<readonly ChannelMessage[]>, 'data' | 'error'>;

/**
 * Messages that a panel shows outside their channels, kept up to date. Pass the same `load` function on every render, or
 * null to load nothing. `failure` is the text to show if loading fails.
 */
export function useCopies(load: Loading | null, failure: string) {
  const [copies, setCopies] = useState<Copies & { readonly load: Loading }>();
  const [attempt, setAttempt] = useState(0);
  // Resolves the promise of `reload`.
  const onOutcome = useRef<() => void>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt loads again
  useEffect(() => {
    if (!load) return;
    let isFollowed = true;
    const fail = () => {
      if (!isFollowed) return;
      setCopies(known => ({ data: undefined, ...(known?.load === load && known), load, error: failure }));
      onOutcome.current?.();
    };
    const stop = followCopies({
      changes: channelChanges,
      load: tries => load({ ...tries, onFailure: fail }),
      show: data => {
        if (!data) return fail();
        setCopies({ load, data, error: '' });
        onOutcome.current?.();
      },
    });
    return () => {
      isFollowed = false;
      stop();
    };
  }, [load, attempt]);
  const { data, error } = copies && copies.load === load ? copies : { data: undefined, error: '' };
  const reload = () =>
    new Promise<void>(resolve => {
      onOutcome.current = resolve;
      setAttempt(attempt + 1);
    });
  return { data, error, reload };
}
