/** A link in a text. It ends at Chinese or Japanese punctuation, which follows without a space. */
export const LINK = /(https?:\/\/[^\s<，。、；：！？）」』】]+)/i;

const ALWAYS_TRAILING = /[.,!?;:\]}>"'،؛؟…“”‘’»]/;

/**
 * Separates a link from the punctuation of the sentence around it. A closing bracket belongs to the link if it
 * was opened inside the link.
 */
export function splitTrailingPunctuation(text: string): { readonly url: string; readonly trailing: string } {
  let unopened = text.split(')').length - text.split('(').length;
  let end = text.length;
  for (; end > 0; end -= 1) {
    const last = text.charAt(end - 1);
    if (last === ')' && unopened > 0) unopened -= 1;
    else if (!ALWAYS_TRAILING.test(last)) break;
  }
  return { url: text.slice(0, end), trailing: text.slice(end) };
}

/**
 * Formats a URL for display. Characters that reverse the writing direction are encoded, because they could make it
 * look like a different URL.
 */
export const formatAddress = (url: string): string => url.replace(/\p{Bidi_Control}/gu, encodeURIComponent);
