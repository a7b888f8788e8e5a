import { getTypedValues } from '#parts/forms/forms.ts';
import { useEdit } from '#parts/forms/useEdit.ts';
import { resolveTvLink } from './resolveTvLink.ts';
import type { useTvActions } from './useTvActions.ts';

const FILM = 'film for the television';

type TvLinkOptions = {
  readonly actions: Pick<ReturnType<typeof useTvActions>, 'control' | 'changeQueue'>;
  /** Called when the linked video has started. */
  onPlaying(): void;
  /** Called after `onPlaying`, unless the user has already entered the next link. */
  onDone(): void;
};

/** Returns the link in the text field, and the actions that play it or add it to the queue. */
export function useTvLink({ actions, onPlaying, onDone }: TvLinkOptions) {
  const film = useEdit(FILM, { link: '' });
  const { link } = film.fields;
  return {
    link,
    setLink: (typed: string) => film.edit({ link: typed }),
    play: () =>
      actions.control(async room => {
        const { first, rest } = await resolveTvLink(link);
        await room.controlVideo('load', first.videoId, first.position);
        onPlaying();
        if (getTypedValues<typeof film.fields>(FILM).link === link) onDone();
        if (rest.length > 0) await room.queueAddMany(rest);
      }),
    addToQueue: () =>
      actions.changeQueue(
        'add',
        room =>
          film.save(async () => {
            const { first, rest } = await resolveTvLink(link);
            if (rest.length > 0) await room.queueAddMany([first.videoId, ...rest]);
            else await room.queueAdd(first.videoId);
          }),
        'Enter a YouTube link.',
      ),
  };
}
