import type { Channel, ChannelCategory, ChannelType } from '#contract/places/servers.ts';

export type Arrangement = {
  readonly channels: readonly Channel[];
  readonly categories: readonly ChannelCategory[];
};

type WithPosition = { readonly id: string; readonly position: number };

export type Step = -1 | 1;

export const sortByPosition = <Entry extends WithPosition>(entries: readonly Entry[]): readonly Entry[] =>
  [...entries].sort((one, other) => one.position - other.position);

/**
 * Returns the channels of one type in a category, sorted by position. `categoryId` is null for channels without a category.
 */
export const channelGroup = (
  channels: readonly Channel[],
  categoryId: string | null,
  type: ChannelType,
): readonly Channel[] =>
  sortByPosition(channels.filter(channel => channel.categoryId === categoryId && channel.type === type));

/** Returns the IDs of all channels from top to bottom, without those of an unknown category. */
export const channelOrder = ({ channels, categories }: Arrangement): readonly string[] =>
  [null, ...sortByPosition(categories).map(({ id }) => id)].flatMap(categoryId =>
    (['Text', 'Voice'] as const).flatMap(type =>
      channelGroup(channels, categoryId, type).map(({ id }) => id),
    ),
  );

/** Returns the entries, with their positions changed to match the order. */
function setPositions<Entry extends WithPosition>(entries: readonly Entry[], order: readonly string[]) {
  const positions = new Map(order.map((id, index) => [id, index]));
  return entries.map(entry => ({ ...entry, position: positions.get(entry.id) ?? entry.position }));
}

type MoveResult<Entry> = { readonly order: readonly string[]; readonly entries: readonly Entry[] };

/** Returns the entry before or after another one. Undefined at the ends, or if the entry was deleted. */
function findAdjacent<Entry extends WithPosition>(entries: readonly Entry[], id: string, step: Step) {
  const at = entries.findIndex(entry => entry.id === id);
  return at < 0 ? undefined : entries[at + step];
}

const swap = (order: readonly string[], one: string, other: string): readonly string[] =>
  order.map(id => (id === one ? other : id === other ? one : id));

/** Moves a channel up or down within its group. Returns undefined if it can't go further. */
export function moveChannelStep(
  arrangement: Arrangement,
  channel: Channel,
  step: Step,
): MoveResult<Channel> | undefined {
  const group = channelGroup(arrangement.channels, channel.categoryId, channel.type);
  const adjacent = findAdjacent(group, channel.id, step);
  if (!adjacent) return undefined;
  const order = swap(channelOrder(arrangement), channel.id, adjacent.id);
  return { order, entries: setPositions(arrangement.channels, order) };
}

/** Moves a channel into a category, after the other channels of its type. */
export function moveChannelToCategory(
  { channels, categories }: Arrangement,
  channel: Channel,
  categoryId: string | null,
): MoveResult<Channel> | undefined {
  if (channel.categoryId === categoryId) return undefined;
  const last = { ...channel, categoryId, position: Number.MAX_SAFE_INTEGER };
  const moved = channels.map(other => (other.id === channel.id ? last : other));
  const order = channelOrder({ channels: moved, categories });
  return { order, entries: setPositions(moved, order) };
}

export function moveCategoryStep(
  categories: readonly ChannelCategory[],
  categoryId: string,
  step: Step,
): MoveResult<ChannelCategory> | undefined {
  const sorted = sortByPosition(categories);
  const adjacent = findAdjacent(sorted, categoryId, step);
  if (!adjacent) return undefined;
  const order = swap(
    sorted.map(({ id }) => id),
    categoryId,
    adjacent.id,
  );
  return { order, entries: setPositions(categories, order) };
}
