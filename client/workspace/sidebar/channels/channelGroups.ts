import type { Channel, ChannelCategory } from '#contract/places/servers.ts';
import { finder } from '#rules/text/foldText.ts';

type ChannelGroup = {
  /** Under which it is remembered whether the group is folded. */
  readonly key: string;
  readonly label: string;
  readonly channels: readonly Channel[];
};

const byPosition = (a: { position: number }, b: { position: number }) => a.position - b.position;

/** The text channels first. */
const inOrder = (channels: readonly Channel[]) =>
  (['Text', 'Voice'] as const).flatMap(type =>
    channels.filter(channel => channel.type === type).sort(byPosition),
  );

/** Helpers' channels come last. */
const categoriesInOrder = (categories: readonly ChannelCategory[]) =>
  [...categories].sort((a, b) => Number(a.isBots) - Number(b.isBots) || byPosition(a, b));

/** The channels whose name holds the search text, as the sidebar lists them. */
export function channelGroups(
  channels: readonly Channel[],
  categories: readonly ChannelCategory[],
  search: string,
): readonly ChannelGroup[] {
  const finds = finder(search);
  const matching = channels.filter(({ name }) => finds(name));
  const known = new Set(categories.map(({ id }) => id));
  // A channel whose category could not be loaded stands here too, so that it stays within reach.
  const loose = inOrder(matching.filter(({ categoryId }) => !categoryId || !known.has(categoryId)));

  const looseGroups = [
    { key: 'navigation-Text', label: 'Conversations', channels: loose.filter(({ type }) => type === 'Text') },
    { key: 'navigation-Voice', label: 'Hang out', channels: loose.filter(({ type }) => type === 'Voice') },
  ].filter(group => group.channels.length > 0);

  const categoryGroups = categoriesInOrder(categories)
    .map(({ id, name }) => ({
      key: id,
      label: name,
      channels: inOrder(matching.filter(({ categoryId }) => categoryId === id)),
    }))
    .filter(group => !search.trim() || group.channels.length > 0);

  return [...looseGroups, ...categoryGroups];
}
