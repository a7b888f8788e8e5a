import { createSharedData } from '../loading/sharedData.ts';
import { api } from '../requests/api.ts';

/** The installation's bots, and which of the user's servers have them. */
export const bots = createSharedData({ load: () => api.bots(), getErrorText: () => 'Could not load bots.' });
export const useBots = () => bots.store(({ data }) => data);

export const addBot = (botId: string, serverId: string) =>
  api.addBotToServer(botId, serverId).finally(bots.reload);
export const removeBot = (botId: string, serverId: string) =>
  api.removeBotFromServer(botId, serverId).finally(bots.reload);
