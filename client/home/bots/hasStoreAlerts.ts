import type { BotInfo } from '#contract/places/bots.ts';

/** One bot tells of games that are free to keep, and everybody chooses which stores they hear of. */
export const hasStoreAlerts = ({ userName }: BotInfo): boolean => userName === 'free-games';
