import { create } from 'zustand';
import type { MusicState } from '#contract/voice/music.ts';
import { getHub } from '../hub/chatHub.ts';
import { type HubCommand, quietCommand } from '../hub/commands.ts';
import { hearHub } from '../hub/hearHub.ts';
import { subscribeMissed } from '../hub/missed.ts';
import { answered } from '../hub/supervision.ts';
import { together } from '../listeners.ts';
import { serverNow } from '../time/serverNow.ts';
import { voice } from '../voiceLink.ts';
import { type PlayClock, playedSeconds, updatedClock } from './musicClock.ts';

type MusicError = {
  readonly message: string;
  /** By `performance.now()`; tells a new error from an old one. */
  readonly at: number;
};

/** Maps are by voice channel id. */
type MusicStore = {
  /** Channels without the bot have no entry. */
  readonly byChannel: Readonly<Record<string, MusicState>>;
  /** The last error of each channel. */
  readonly errors: Readonly<Record<string, MusicError>>;
  start(): () => void;
  readonly control: HubCommand<'MusicControl'>;
};

/** Beside the state, because a position changes all the time and nobody should render for it. */
const clocks = new Map<string, PlayClock>();

/** The seconds played of the channel's track; null without one. */
export function musicPosition(channelId: string): number | null {
  const clock = clocks.get(channelId);
  return clock ? playedSeconds(clock, serverNow()) : null;
}

function updateClock(state: MusicState): void {
  const clock = updatedClock(clocks.get(state.channelId), state, serverNow());
  if (clock) clocks.set(state.channelId, clock);
  else clocks.delete(state.channelId);
}

/** The music bot in the voice channels. */
export const useMusic = create<MusicStore>()((set, get) => ({
  byChannel: {},
  errors: {},

  start: () =>
    together([
      subscribeMissed(() => {
        const channelId = voice().joinedChannelId();
        if (channelId) void quietCommand('RequestMusicState')(channelId);
      }),
      hearHub({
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

  // At once, or not at all: by the next connection, the others may hear something else than the user did at the press.
  control: (...press) => answered(getHub().invoke('MusicControl', ...press)),
}));
