import { create } from 'zustand';
import type { Channel } from '#contract/places/servers.ts';
import { useServers } from '../servers/servers.ts';
import type { DrawerName } from './swipe.ts';

export type HomeSection = 'hub' | 'friends' | 'bots' | 'games' | 'watch';

type Navigation = {
  /** The home view is on screen; otherwise the current server. */
  readonly homeView: boolean;
  /** What the home view shows while no conversation is open. */
  readonly section: HomeSection;
  /** On phones, the home view shows its detail pane instead of its list. */
  readonly mobileDetail: boolean;
  /** Counted up to make the friends page show the open requests. */
  readonly requestNavigation: number;
  /** The current server's channel in the main column. */
  readonly selectedChannelId: string | null;
  /** The selected channel took the place of one that is gone. Nobody chose it, so no field there takes the focus. */
  readonly isMoved: boolean;
  /** On phones, the side column that lies over the main one. */
  readonly drawer: DrawerName | null;
};

type NavigationActions = {
  showServer(serverId: string): void;
  showChannel(channelId: string): void;
  /** Keeps the selection while the list holds it, else takes the first text channel. */
  settle(channels: readonly Channel[]): void;
  openDrawer(drawer: DrawerName): void;
  closeDrawers(): void;
  /** To where one is at the start. */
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

/** Where in the app the user is. */
export const useNavigation = create<Navigation & NavigationActions>()((set, get) => ({
  ...START,
  showServer: serverId => {
    set({ homeView: false, isMoved: false, drawer: null });
    useServers.getState().select(serverId);
  },
  showChannel: selectedChannelId => set({ homeView: false, selectedChannelId, isMoved: false, drawer: null }),
  settle: channels => {
    const { selectedChannelId, isMoved } = get();
    if (channels.some(({ id }) => id === selectedChannelId)) return;
    const first = channels.find(({ type }) => type === 'Text')?.id ?? null;
    set({ selectedChannelId: first, isMoved: isMoved || selectedChannelId !== null });
  },
  openDrawer: drawer => set({ drawer }),
  closeDrawers: () => set({ drawer: null }),
  reset: () => set({ ...START, homeView: true }),
}));
