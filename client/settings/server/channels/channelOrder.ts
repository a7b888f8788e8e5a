import type { Channel, ChannelCategory, ChannelType } from '#contract/places/servers.ts';

export type Arrangement = {
  readonly channels: readonly Channel[];
  readonly categories: readonly ChannelCategory[];
};

type Positioned = { readonly id: string; readonly position: number };

export type Step = -1 | 1;

export const inOrder = <Entry extends Positioned>(entries: readonly Entry[]): readonly Entry[] =>
  [...entries].sort((one, other) => one.position - other.position);

/** The channels that stand together: of one category, or of none, and of one type. */
export const channelGroup = (
  channels: readonly Channel[],
  categoryId: string | null,
  type: ChannelType,
): readonly Channel[] =>
  inOrder(channels.filter(channel => channel.categoryId === categoryId && channel.type === type));

/** Every channel's id from the top down. Channels of an unknown category are missing. */
export const channelOrder = ({ channels, categories }: Arrangement): readonly string[] =>
  [null, ...inOrder(categories).map(({ id }) => id)].flatMap(categoryId =>
    (['Text', 'Voice'] as const).flatMap(type =>
      channelGroup(channels, categoryId, type).map(({ id }) => id),
    ),
  );

/** Gives everything that the order names its place there. */
function placed<Entry extends Positioned>(entries: readonly Entry[], order: readonly string[]) {
  const places = new Map(order.map((id, index) => [id, index]));
  return entries.map(entry => ({ ...entry, position: places.get(entry.id) ?? entry.position }));
}

type Moved<Entry> = { readonly order: readonly string[]; readonly entries: readonly Entry[] };

/** Beside one of them; nothing at their end, and beside what is gone. */
function neighbourOf<Entry extends Positioned>(entries: readonly Entry[], id: string, step: Step) {
  const at = entries.findIndex(entry => entry.id === id);
  return at < 0 ? undefined : entries[at + step];
}

/** Gives the two of them each other's place. */
const swapped = (order: readonly string[], one: string, other: string): readonly string[] =>
  order.map(id => (id === one ? other : id === other ? one : id));

/** Up or down among the channels it stands with; undefined at their end. */
export function moveChannelStep(
  arrangement: Arrangement,
  channel: Channel,
  step: Step,
): Moved<Channel> | undefined {
  const group = channelGroup(arrangement.channels, channel.categoryId, channel.type);
  const neighbour = neighbourOf(group, channel.id, step);
  if (!neighbour) return undefined;
  const order = swapped(channelOrder(arrangement), channel.id, neighbour.id);
  return { order, entries: placed(arrangement.channels, order) };
}

/** Moves a channel into a category, to the end of its type's channels there. */
export function moveChannelToCategory(
  { channels, categories }: Arrangement,
  channel: Channel,
  categoryId: string | null,
): Moved<Channel> | undefined {
  if (channel.categoryId === categoryId) return undefined;
  const last = { ...channel, categoryId, position: Number.MAX_SAFE_INTEGER };
  const moved = channels.map(other => (other.id === channel.id ? last : other));
  const order = channelOrder({ channels: moved, categories });
  return { order, entries: placed(moved, order) };
}

export function moveCategoryStep(
  categories: readonly ChannelCategory[],
  categoryId: string,
  step: Step,
): Moved<ChannelCategory> | undefined {
  const sorted = inOrder(categories);
  const neighbour = neighbourOf(sorted, categoryId, step);
  if (!neighbour) return undefined;
  const order = swapped(
    sorted.map(({ id }) => id),
    categoryId,
    neighbour.id,
  );
  return { order, entries: placed(categories, order) };
}
