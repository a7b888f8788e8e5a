/** An address in a text. Chinese and Japanese sentences go on behind it without a blank. */
export const LINK = /(https?:\/\/[^\s<，。、；：！？）」』】]+)/i;

const ALWAYS_TRAILING = /[.,!?;:\]}>"'،؛؟…“”‘’»]/;

/** The full stop or bracket after a link is the sentence's. A bracket that the link itself opened stays with it. */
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

/** An address as it is shown. Characters that turn the writing round would make it look like another one. */
export const shownAddress = (url: string): string => url.replace(/\p{Bidi_Control}/gu, encodeURIComponent);
