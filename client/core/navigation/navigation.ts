import { create } from 'zustand';
import type { Channel } from '#contract/places/servers.ts';
import { useServers } from '../servers/servers.ts';
import type { DrawerName } from './swipe.ts';

export type HomeSection = 'hub' | 'friends' | 'bots' | 'games' | 'watch';

type Navigation = {
  /** True if the home view is on screen, false if the current server is. */
  readonly homeView: boolean;
  /** The page of the home view while no conversation is open. */
  readonly section: HomeSection;
  /** True if the home view shows its detail pane instead of its list. Only used on phones. */
  readonly mobileDetail: boolean;
  /** Each increase makes the friends page show the open requests. */
  readonly requestNavigation: number;
  /** The current server's channel in the main column. */
  readonly selectedChannelId: string | null;
  /** True if the selected channel replaced a deleted one. The user didn't choose it, so no field there takes the focus. */
  readonly isMoved: boolean;
  /** On phones, the side column that covers the main one. */
  readonly drawer: DrawerName | null;
};

type NavigationActions = {
  showServer(serverId: string): void;
  showChannel(channelId: string): void;
  /** Keeps the selected channel if the list contains it. Otherwise selects the first text channel. */
  selectValidChannel(channels: readonly Channel[]): void;
  openDrawer(drawer: DrawerName): void;
  closeDrawers(): void;
  /** Returns to the first page of the home view. */
  reset(): void;
};

const START: Navigation = {
  homeView: false,
  section: 'hub',
  mobileDetail: false,
  requestNavigation: 0,
  selectedChannelId: null,
  isMoved: false,
  drawer: null,
};

/** The current screen: Home or a server, and what is open there. */
export const useNavigation = create<Navigation & NavigationActions>()((set, get) => ({
  ...START,
  showServer: serverId => {
    set({ homeView: false, isMoved: false, drawer: null });
    useServers.getState().select(serverId);
  },
  showChannel: selectedChannelId => set({ homeView: false, selectedChannelId, isMoved: false, drawer: null }),
  selectValidChannel: channels => {
    const { selectedChannelId, isMoved } = get();
    if (channels.some(({ id }) => id === selectedChannelId)) return;
    const [first] = channels
      .filter(({ type }) => type === 'Text')
      .sort((one, other) => one.position - other.position);
    set({ selectedChannelId: first?.id ?? null, isMoved: isMoved || selectedChannelId !== null });
  },
  openDrawer: drawer => set({ drawer }),
  closeDrawers: () => set({ drawer: null }),
  reset: () => set({ ...START, homeView: true }),
}));
