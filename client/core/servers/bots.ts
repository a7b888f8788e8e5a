import { create } from 'zustand';
import type { BotOverview } from '#contract/places/bots.ts';
import { latestOnly } from '../async.ts';
import { api } from '../requests/api.ts';

type Bots = {
  readonly overview: BotOverview | null;
  /** True until the first answer. */
  readonly loading: boolean;
  /** The newest load has failed. What was there before stays. */
  readonly hasFailed: boolean;
  load(): Promise<void>;
  /** Both pass a failure on. */
  add(botId: string, serverId: string): Promise<void>;
  remove(botId: string, serverId: string): Promise<void>;
};

/** The installation's bots, and which of the user's servers have them. */
export const useBots = create<Bots>()((set, get) => {
  const begin = latestOnly();

  return {
    overview: null,
    loading: true,
    hasFailed: false,
    async load() {
      const isLatest = begin();
      const answer = await api.bots().then(
        overview => ({ overview, hasFailed: false }),
        () => ({ hasFailed: true }),
      );
      if (isLatest()) set({ ...answer, loading: false });
    },
    async add(botId, serverId) {
      await api.addBotToServer(botId, serverId);
      await get().load();
    },
    async remove(botId, serverId) {
      await api.removeBotFromServer(botId, serverId);
      await get().load();
    },
  };
});
