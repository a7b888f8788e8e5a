import { useEffect, useState } from 'react';
import type { LinkPreview } from '#contract/chat/media.ts';
import { subscribeMissed } from '../hub/missed.ts';
import { api } from '../requests/api.ts';
import { isRefused } from '../requests/failure.ts';

/** Previews of linked pages, until this page is closed. Null if a page could not be read. */
const previews = new Map<string, LinkPreview | null>();
const loading = new Map<string, Promise<LinkPreview | null>>();
/** Links without a response. They are requested again on reconnect. */
const failed = new Set<string>();

// This runs before the same event reaches any view, so that the views request these links again.
subscribeMissed(() => {
  for (const link of failed) previews.delete(link);
  failed.clear();
});

/** Requests each link once, however many messages contain it. */
export function fetchLinkPreview(link: string): Promise<LinkPreview | null> {
  const found = previews.get(link);
  if (found !== undefined) return Promise.resolve(found);
  const running = loading.get(link);
  if (running) return running;
  const request = api
    .unfurl(link)
    .catch(failure => {
      if (!isRefused(failure)) failed.add(link);
      return null;
    })
    .then(preview => {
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
    const load = () => void fetchLinkPreview(link).then(found => isMounted && setPreview(found));
    load();
    const stop = subscribeMissed(load);
    return () => {
      isMounted = false;
      stop();
    };
  }, [link]);
  return preview;
}

export const hasPreviewContent = (preview: LinkPreview | null | undefined): preview is LinkPreview =>
  Boolean(preview?.title || preview?.description || preview?.image);

/** Returns the URL if it starts with `http:` or `https:`. Other URLs from a website or bot could run a script. */
export const safeHttpUrl = (value: string | null | undefined): string | undefined =>
  value && /^https?:\/\//i.test(value) ? value : undefined;
