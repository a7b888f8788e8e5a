import { useEffect, useState } from 'react';
import type { LinkPreview } from '#contract/chat/media.ts';
import { subscribeMissed } from '../hub/missed.ts';
import { api } from '../requests/api.ts';
import { isRefused } from '../requests/failure.ts';

/** What linked pages say about themselves, for as long as the page lives. Null where that could not be read. */
const known = new Map<string, LinkPreview | null>();
const asked = new Map<string, Promise<LinkPreview | null>>();
/** Links for which no answer came: at the return of the connection they are asked for once more. */
const unanswered = new Set<string>();

// Before any view hears of the return.
subscribeMissed(() => {
  for (const link of unanswered) known.delete(link);
  unanswered.clear();
});

/** Every link is asked for once, however many messages contain it. */
export function fetchLinkPreview(link: string): Promise<LinkPreview | null> {
  const found = known.get(link);
  if (found !== undefined) return Promise.resolve(found);
  const running = asked.get(link);
  if (running) return running;
  const asking = api
    .unfurl(link)
    .catch(failure => {
      if (!isRefused(failure)) unanswered.add(link);
      return null;
    })
    .then(preview => {
      asked.delete(link);
      known.set(link, preview);
      return preview;
    });
  asked.set(link, asking);
  return asking;
}

export const clearLinkPreviewCache = (): void => known.clear();

/** Undefined while it is on its way. */
export function useLinkPreview(link: string): LinkPreview | null | undefined {
  const [preview, setPreview] = useState(() => known.get(link));
  useEffect(() => {
    let isHere = true;
    const ask = () => void fetchLinkPreview(link).then(found => isHere && setPreview(found));
    ask();
    const stop = subscribeMissed(ask);
    return () => {
      isHere = false;
      stop();
    };
  }, [link]);
  return preview;
}

export const hasPreviewContent = (preview: LinkPreview | null | undefined): preview is LinkPreview =>
  Boolean(preview?.title || preview?.description || preview?.image);

/** An address that a foreign page or a bot gives, if it leads to a page or picture and runs nothing. */
export const safeHttpUrl = (value: string | null | undefined): string | undefined =>
  value && /^https?:\/\//i.test(value) ? value : undefined;
