const LONGEST = 140;

/** For a line that quotes a text as it was typed. */
export const coverSpoilers = (text: string): string => text.replace(/\|\|[\s\S]+?\|\|/g, '▒▒▒▒▒');

/** A message's text as the body of its notification. */
export function messagePreview(text: string, hasAttachment: boolean): string {
  const line = coverSpoilers(text).replace(/\s+/g, ' ').trim();
  if (line === '') return hasAttachment ? '📎 Sent an attachment' : 'New message';
  if (line.length <= LONGEST) return line;
  // The cut must not leave half an emoji.
  return `${line.slice(0, LONGEST - 1).replace(/[\uD800-\uDBFF]$/, '')}…`;
}
