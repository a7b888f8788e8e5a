import { useEffect, useState } from 'react';
import type { ChannelMessage } from '#contract/talk/messages.ts';
import { followCopies } from '#core/messages/followCopies.ts';
import { channelChanges } from '#core/messages/messageChanges.ts';

type Loading = () => Promise<readonly ChannelMessage[]>;

/**
 * Messages that a panel shows outside their channels, as they are by now. Undefined until they are there, null when they
 * cannot be loaded. `load` stays the same function as long as the same ones are meant; without it there are none.
 */
export function useCopies(load: Loading | null): readonly ChannelMessage[] | null | undefined {
  const [copies, setCopies] = useState<{
    readonly load: Loading;
    readonly messages: readonly ChannelMessage[] | null;
  }>();
  useEffect(() => {
    if (!load) return;
    return followCopies({
      changes: channelChanges,
      load,
      show: messages => setCopies({ load, messages }),
    });
  }, [load]);
  return copies?.load === load ? copies?.messages : undefined;
}
