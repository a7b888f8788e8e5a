import { createElement, Fragment, type MouseEvent, type ReactNode } from 'react';
import { parseEventLink, showEvent } from '#core/navigation/eventLinks.ts';
import { parseWatchLink } from '#core/navigation/watchLinks.ts';
import { useWatchTarget } from '#core/navigation/watchTarget.ts';
import styles from './links.module.css';
import { LINK, shownAddress, splitTrailingPunctuation } from './links.ts';

/** Opens in a window of its own; events and what the watch library knows open in place. */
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
      {shownAddress(url)}
    </a>
  );
}

/** Of a text that was cut at its links, every second part is one. */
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

/** A text as it was typed, with links that can be pressed. */
export const LinkedText = ({ text }: { readonly text: string }) =>
  // Handed over as arguments, since parts that never change their order need no keys.
  createElement(Fragment, null, ...text.split(LINK).map(drawPart));
