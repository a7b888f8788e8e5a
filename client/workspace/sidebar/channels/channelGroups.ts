import type { Channel, ChannelCategory } from '#contract/places/servers.ts';
import { createTextFilter } from '#rules/text/foldText.ts';

type ChannelGroup = {
  /** Used to save whether the group is folded. */
  readonly key: string;
  readonly label: string;
  readonly channels: readonly Channel[];
};

const byPosition = (a: { position: number }, b: { position: number }) => a.position - b.position;

/** Sorts the channels: text channels first. */
const sortChannels = (channels: readonly Channel[]) =>
  (['Text', 'Voice'] as const).flatMap(type =>
    channels.filter(channel => channel.type === type).sort(byPosition),
  );

/** Sorts the categories: the ones for bots last. */
const sortCategories = (categories: readonly ChannelCategory[]) =>
  [...categories].sort((a, b) => Number(a.isBots) - Number(b.isBots) || byPosition(a, b));

/** Returns the channels whose name contains the search text, in the groups of the sidebar. */
export function getChannelGroups(
  channels: readonly Channel[],
  categories: readonly ChannelCategory[],
  search: string,
): readonly ChannelGroup[] {
  const matches = createTextFilter(search);
  const matching = channels.filter(({ name }) => matches(name));
  const categoryIds = new Set(categories.map(({ id }) => id));
  // Includes channels whose category could not be loaded, so that they can still be opened.
  const uncategorised = sortChannels(
    matching.filter(({ categoryId }) => !categoryId || !categoryIds.has(categoryId)),
  );

  const uncategorisedGroups = [
    {
      key: 'navigation-Text',
      label: 'Conversations',
      channels: uncategorised.filter(({ type }) => type === 'Text'),
    },
    {
      key: 'navigation-Voice',
      label: 'Hang out',
      channels: uncategorised.filter(({ type }) => type === 'Voice'),
    },
  ].filter(group => group.channels.length > 0);

  const categoryGroups = sortCategories(categories)
    .map(({ id, name }) => ({
      key: id,
      label: name,
      channels: sortChannels(matching.filter(({ categoryId }) => categoryId === id)),
    }))
    .filter(group => !search.trim() || group.channels.length > 0);

  return [...uncategorisedGroups, ...categoryGroups];
}
