type Messages = readonly { readonly id: number }[];

/** Messages that have no rows, from one id to before another, and the height that they had. */
export type Gap = { readonly from: number; readonly before: number; readonly height: number };

/** At least so many get their rows at a time. */
const ROWS_BACK = 30;

const placeOf = (messages: Messages, id: number) => messages.findLastIndex(one => one.id < id) + 1;

/** How many messages lie above the gap, and the place of the first one below it. */
export const rowsAround = (messages: Messages, { from, before }: Gap) => ({
  above: placeOf(messages, from),
  below: placeOf(messages, before),
});

/** What is to be seen of a gap, in pixels below its top. */
type View = { readonly top: number; readonly bottom: number };

/** The gap without what is in view, from the end that is nearer. Null when nothing is left. */
export function withoutView(messages: Messages, gap: Gap, { top, bottom }: View): Gap | null {
  const { above, below } = rowsAround(messages, gap);
  const count = below - above;
  const isFromTop = bottom < gap.height - top;
  const share = (isFromTop ? bottom : gap.height - top) / gap.height;
  const back = Math.max(ROWS_BACK, Math.ceil(count * share));
  const next = messages[isFromTop ? above + back : below - back];
  if (back >= count || !next) return null;
  const height = gap.height * (1 - back / count);
  return isFromTop ? { ...gap, from: next.id, height } : { ...gap, before: next.id, height };
}
