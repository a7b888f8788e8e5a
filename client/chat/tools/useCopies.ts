import { useEffect, useRef, useState } from 'react';
import type { ChannelMessage } from '#contract/chat/messages.ts';
import type { RetryOptions } from '#core/hub/retryUntilAnswered.ts';
import type { LoadedData } from '#core/loading/useLoaded.ts';
import { followCopies } from '#core/messages/followCopies.ts';
import { channelChanges } from '#core/messages/messageChanges.ts';

/** Loads the messages. To keep trying after a failure, pass the options on to `retryUntilAnswered`. */
type Loading = (tries: RetryOptions) => Promise<readonly ChannelMessage[]>;

type Copies = Pick<LoadedData<readonly ChannelMessage[]>, 'data' | 'error' | 'isEarlier'>;

const NOTHING: Copies = { data: undefined, error: '', isEarlier: false };

/**
 * Messages that a panel shows outside their channels, kept up to date. Pass the same `load` function on every render, or
 * null to load nothing. `failure` is the text to show if loading fails. The messages of the previous `load` are then
 * returned, with `isEarlier`.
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
      setCopies(known => ({
        load,
        data: known?.data,
        error: failure,
        isEarlier: known?.load !== load || known.isEarlier,
      }));
      onOutcome.current?.();
    };
    const stop = followCopies({
      changes: channelChanges,
      load: tries => load({ ...tries, onFailure: fail }),
      show: data => {
        if (!data) return fail();
        setCopies({ ...NOTHING, load, data });
        onOutcome.current?.();
      },
    });
    return () => {
      isFollowed = false;
      stop();
    };
  }, [load, attempt]);
  const { data, error, isEarlier } = copies && copies.load === load ? copies : NOTHING;
  const reload = () =>
    new Promise<void>(resolve => {
      onOutcome.current = resolve;
      setAttempt(attempt + 1);
    });
  return { data, error, isEarlier, reload };
}
