import type { WatchActivity } from '#contract/people/activity.ts';

const NAMED_EPISODES = 3;

export function watchActivityText({ title, episodes }: Pick<WatchActivity, 'title' | 'episodes'>): string {
  if (episodes.length === 0) return `Watched ${title}`;
  const named = episodes.slice(0, NAMED_EPISODES).map(({ season, episode }) => `S${season}E${episode}`);
  const more = episodes.length - named.length;
  return `Watched ${title} · ${named.join(', ')}${more > 0 ? ` +${more} more` : ''}`;
}
