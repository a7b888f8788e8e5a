import { useState } from 'react';
import { resolveTvLink } from './resolveTvLink.ts';
import type { useTvActions } from './useTvActions.ts';

type TvLinkOptions = {
  readonly actions: Pick<ReturnType<typeof useTvActions>, 'control' | 'changeQueue'>;
  /** Called when the linked video has started. */
  onPlaying(): void;
};

/** Returns the link in the text field, and the actions that play it or add it to the queue. */
export function useTvLink({ actions, onPlaying }: TvLinkOptions) {
  const [link, setLink] = useState('');
  return {
    link,
    setLink,
    play: () =>
      actions.control(async room => {
        const { first, rest } = await resolveTvLink(link);
        await room.controlVideo('load', first.videoId, first.position);
        onPlaying();
        if (rest.length > 0) await room.queueAddMany(rest);
      }),
    addToQueue: () =>
      actions.changeQueue(
        'add',
        async room => {
          const { first, rest } = await resolveTvLink(link);
          if (rest.length > 0) await room.queueAddMany([first.videoId, ...rest]);
          else await room.queueAdd(first.videoId);
          setLink(now => (now === link ? '' : now));
        },
        'Enter a YouTube link.',
      ),
  };
}
