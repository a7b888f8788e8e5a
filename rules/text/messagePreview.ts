import { cutText } from './cutText.ts';

const LONGEST = 140;

/** For a line that quotes a text as it was typed. */
export const coverSpoilers = (text: string): string => text.replace(/\|\|[\s\S]+?\|\|/g, '▒▒▒▒▒');

/** A message's text as the body of its notification. */
export function messagePreview(text: string, hasAttachment: boolean): string {
  const line = coverSpoilers(text).replace(/\s+/g, ' ').trim();
  if (line === '') return hasAttachment ? '📎 Sent an attachment' : 'New message';
  return line.length <= LONGEST ? line : `${cutText(line, LONGEST - 1)}…`;
}
