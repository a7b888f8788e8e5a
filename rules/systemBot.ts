/** The server's built-in bot, which posts the free games. */
export const SYSTEM_BOT_IDS: ReadonlySet<string> = new Set(['d7b1f3a2-0d10-4a00-8000-5e0000000f00']);

export const isSystemBot = (userId: string) => SYSTEM_BOT_IDS.has(userId);
