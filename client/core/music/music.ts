import { create } from 'zustand';
import type { MusicState } from '#contract/voice/music.ts';
import { type HubCommand, silentCommand } from '../hub/commands.ts';
import { subscribeMissed } from '../hub/missed.ts';
import { subscribeHubEvents } from '../hub/subscribeHubEvents.ts';
import { combineStops } from '../listeners.ts';
import { getVoice } from '../navigation/voice.ts';
import { getServerTime } from '../time/serverTime.ts';
import { getPlayedSeconds, getUpdatedClock, type PlayClock } from './musicClock.ts';

type MusicError = {
  readonly message: string;
  /** From `performance.now()`. Distinguishes a new error from the previous one. */
  readonly at: number;
};

/** The keys of all maps are the ids of voice channels. */
type MusicStore = {
  /** Channels without the bot have no entry. */
  readonly byChannel: Readonly<Record<string, MusicState>>;
  readonly errors: Readonly<Record<string, MusicError>>;
  start(): () => void;
  readonly control: HubCommand<'MusicControl'>;
};

/** Kept outside the store, because positions change all the time and must not cause renders. */
const clocks = new Map<string, PlayClock>();

/** Returns how many seconds of the channel's track have played. Null without a track. */
export function musicPosition(channelId: string): number | null {
  const clock = clocks.get(channelId);
  return clock ? getPlayedSeconds(clock, getServerTime()) : null;
}

function updateClock(state: MusicState): void {
  const clock = getUpdatedClock(clocks.get(state.channelId), state, getServerTime());
  if (clock) clocks.set(state.channelId, clock);
  else clocks.delete(state.channelId);
}

/** The state and commands of the music bot in each voice channel. */
export const useMusic = create<MusicStore>()((set, get) => ({
  byChannel: {},
  errors: {},

  start: () =>
    combineStops([
      subscribeMissed(() => {
        const channelId = getVoice().joinedChannelId();
        if (channelId) void silentCommand('RequestMusicState')(channelId);
      }),
      subscribeHubEvents({
        MusicStateChanged(state) {
          const { channelId, active, current, queue } = state;
          if (!channelId) return;
          updateClock(state);
          const { [channelId]: _, ...others } = get().byChannel;
          const isGone = !active && !current && !queue?.length;
          set({ byChannel: isGone ? others : { ...others, [channelId]: state } });
        },
        MusicError({ channelId, message }) {
          if (channelId)
            set({ errors: { ...get().errors, [channelId]: { message, at: performance.now() } } });
        },
      }),
    ]),

  control: silentCommand('MusicControl'),
}));
