import { useEffect, useState } from 'react';
import type { LinkPreview } from '#contract/chat/media.ts';
import { api } from '../requests/api.ts';

/** Previews of linked pages, until this page is closed. Null if a page could not be read. */
const previews = new Map<string, LinkPreview | null>();
const loading = new Map<string, Promise<LinkPreview | null>>();

/** Requests each link once, however many messages contain it. */
export function fetchLinkPreview(link: string): Promise<LinkPreview | null> {
  const found = previews.get(link);
  if (found !== undefined) return Promise.resolve(found);
  const running = loading.get(link);
  if (running) return running;
  const request = api
    .unfurl(link)
    .catch(() => null)
    .then((preview = null) => {
      loading.delete(link);
      previews.set(link, preview);
      return preview;
    });
  loading.set(link, request);
  return request;
}

export const clearLinkPreviewCache = (): void => previews.clear();

/** Returns undefined while loading. */
export function useLinkPreview(link: string): LinkPreview | null | undefined {
  const [preview, setPreview] = useState(() => previews.get(link));
  useEffect(() => {
    let isMounted = true;
    void fetchLinkPreview(link).then(found => isMounted && setPreview(found));
    return () => {
      isMounted = false;
    };
  }, [link]);
  return preview;
}

export const hasPreviewContent = (preview: LinkPreview | null | undefined): preview is LinkPreview =>
  Boolean(preview?.title || preview?.description || preview?.image);

/** Returns the URL if it starts with `http:` or `https:`. Other URLs from a website or bot could run a script. */
export const safeHttpUrl = (value: string | null | undefined): string | undefined =>
  value && /^https?:\/\//i.test(value) ? value : undefined;
