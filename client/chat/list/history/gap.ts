type Messages = readonly { readonly id: number }[];

/** A range of messages without rows, `from` one id up to `before` another, and the height that their rows had. */
export type Gap = { readonly from: number; readonly before: number; readonly height: number };

/** Minimum number of rows restored at a time. */
const ROWS_BACK = 30;

const getIndex = (messages: Messages, id: number) => messages.findLastIndex(one => one.id < id) + 1;

/** Number of messages above the gap, and the index of the first one below it. */
export const getRowsAround = (messages: Messages, { from, before }: Gap) => ({
  above: getIndex(messages, from),
  below: getIndex(messages, before),
});

/** The part of a gap that needs rows, in pixels from its top. */
type View = { readonly top: number; readonly bottom: number };

/**
 * Returns what is left of a gap after its rows in view were restored, from whichever end is
 * nearer. Null if nothing is left.
 */
export function withoutView(messages: Messages, gap: Gap, { top, bottom }: View): Gap | null {
  const { above, below } = getRowsAround(messages, gap);
  const count = below - above;
  const isFromTop = bottom < gap.height - top;
  const share = (isFromTop ? bottom : gap.height - top) / gap.height;
  const back = Math.max(ROWS_BACK, Math.ceil(count * share));
  const next = messages[isFromTop ? above + back : below - back];
  if (back >= count || !next) return null;
  const height = gap.height * (1 - back / count);
  return isFromTop ? { ...gap, from: next.id, height } : { ...gap, before: next.id, height };
}
