import { createElement, Fragment, type MouseEvent, type ReactNode } from 'react';
import { parseEventLink, showEvent } from '#core/navigation/eventLinks.ts';
import { parseWatchLink } from '#core/navigation/watchLinks.ts';
import { useWatchTarget } from '#core/navigation/watchTarget.ts';
import styles from './links.module.css';
import { formatAddress, LINK, splitTrailingPunctuation } from './links.ts';

/** A link that opens in a new window. Links to events, and to titles and collections in Watch, open in the app. */
export function InAppLink({ url }: { readonly url: string }) {
  const open = (event: MouseEvent) => {
    const target = parseWatchLink(url);
    const eventId = parseEventLink(url);
    if (!target && !eventId) return;
    event.preventDefault();
    if (target) useWatchTarget.getState().open(target);
    if (eventId) void showEvent(eventId);
  };
  return (
    <a className={styles.link} href={url} target="_blank" rel="noopener noreferrer" onClick={open}>
      {formatAddress(url)}
    </a>
  );
}

/** The text was split at its links, so every second part is a link. */
function drawPart(part: string, index: number): ReactNode {
  if (index % 2 === 0) return part;
  const { url, trailing } = splitTrailingPunctuation(part);
  return (
    <>
      <InAppLink url={url} />
      {trailing}
    </>
  );
}

/** Text as it was typed, with links that can be pressed. */
export const LinkedText = ({ text }: { readonly text: string }) =>
  // The parts are passed as arguments instead of an array. They need no keys, because their order never changes.
  createElement(Fragment, null, ...text.split(LINK).map(drawPart));
