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
  /** Why the last change did not work. */
  readonly error: string | null;
  load(): Promise<void>;
  /** Both tell whether it worked; if not, `error` says so. */
  add(botId: string, serverId: string): Promise<boolean>;
  remove(botId: string, serverId: string): Promise<boolean>;
};

/** The installation's bots, and which of the user's servers have them. */
export const useBots = create<Bots>()((set, get) => {
  const begin = latestOnly();

  async function change(request: Promise<void>, failure: string): Promise<boolean> {
    // What failed before would hide how this goes.
    set({ error: null });
    try {
      await request;
    } catch {
      set({ error: failure });
      return false;
    }
    await get().load();
    return true;
  }

  return {
    overview: null,
    loading: true,
    hasFailed: false,
    error: null,
    async load() {
      const isLatest = begin();
      const answer = await api.bots().then(
        overview => ({ overview, hasFailed: false }),
        () => ({ hasFailed: true }),
      );
      if (isLatest()) set({ ...answer, loading: false });
    },
    add: (botId, serverId) =>
      change(api.addBotToServer(botId, serverId), 'Could not add the bot to that server.'),
    remove: (botId, serverId) =>
      change(api.removeBotFromServer(botId, serverId), 'Could not remove the bot.'),
  };
});
