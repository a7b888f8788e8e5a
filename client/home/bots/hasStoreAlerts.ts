import type { BotInfo } from '#contract/places/bots.ts';

/**
 * Returns true for the bot that announces games that are free to keep. Everyone chooses the stores
 * that they want alerts for.
 */
export const hasStoreAlerts = ({ userName }: BotInfo): boolean => userName === 'free-games';
