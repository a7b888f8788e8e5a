import { create } from 'zustand';
import type { ActivitySharing } from '#contract/people/activity.ts';
import type { SpotifyActivity } from '#contract/people/presence.ts';
import { isActivityName } from '#rules/activityNames.ts';
import { reloadWhileMissing } from '../../asking/sharedData.ts';
import { createQueue, ignoreFailure } from '../../async.ts';
import { getHub, startHub, subscribeHubReconnected } from '../../hub/chatHub.ts';
import { subscribeHubEvents } from '../../hub/subscribeHubEvents.ts';
import { combineStops } from '../../listeners.ts';
import { getDesktopBridge } from '../../platform/desktopBridge.ts';
import { createRecordSaver } from '../../requests/recordSaver.ts';
import { storeSettings, useSettings } from '../../settings/settings.ts';
import { detectActivity } from './desktopActivity.ts';
import { DEFAULT_SHARING, getSharedActivity } from './sharedActivity.ts';

type SharingData = {
  /** The game or app that the user has open. */
  readonly game: string | null;
  /** The track that plays. */
  readonly spotify: SpotifyActivity | null;
  readonly sharing: ActivitySharing;
  /** The server has told with whom the user shares. Before that, nothing is published. */
  readonly ready: boolean;
  /** A save is under way. */
  readonly busy: boolean;
  readonly error: string | null;
};

type SharingActions = {
  /** What of the choice changes, given what holds now. It shows once the server has stored it. */
  save(touched: (stored: ActivitySharing) => Partial<ActivitySharing>): Promise<void>;
  /** Loads the choice again and publishes what the user does. */
  retry(): Promise<void>;
};

/** Even unchanged activity is repeated this often. */
const ACTIVITY_REPUBLISH_MS = 90_000;

const START: SharingData = {
  game: null,
  spotify: null,
  sharing: DEFAULT_SHARING,
  ready: false,
  busy: false,
  error: null,
};

/** What was published since the start, the track as JSON. */
type Run = { game?: string | null; track?: string };

/** From a start to its stop: an answer that belongs to an earlier run no longer counts. */
let run: Run | null = null;

/** Rises with every record that is applied: an answer that was asked for before it is out of date. */
let applied = 0;

/** The newest answer never came. */
let isOld = false;

const publishing = createQueue();

const saveSharing = createRecordSaver(
  () => getHub().invoke('GetActivitySharing'),
  whole => getHub().invoke('SetActivitySharing', whole),
);

/** What the user does on this device, and with whom they share it. */
export const useActivitySharing = create<SharingData & SharingActions>()((set, get) => ({
  ...START,
  async save(touched) {
    const mine = run;
    if (!mine || get().busy) return;
    const before = applied;
    set({ busy: true, error: null });
    try {
      const stored = await saveSharing(touched);
      if (run === mine && applied === before) applyActivitySharing(stored);
    } catch (error) {
      complain(
        mine,
        error,
        'Activity sharing could not be saved',
        'Could not confirm activity sharing was saved. Retry to check your saved audience.',
      );
    }
    if (run === mine) set({ busy: false });
  },
  async retry() {
    await loadActivitySharing();
    await publishActivity(true);
  },
}));

function complain(mine: Run, error: unknown, log: string, text: string): void {
  console.error(log, error);
  if (run === mine) useActivitySharing.setState({ error: text });
}

/** Takes over the server's record. */
export function applyActivitySharing(sharing: ActivitySharing): void {
  applied += 1;
  isOld = false;
  useActivitySharing.setState({ sharing, ready: true, error: null });
  storeSettings({ shareActivity: sharing.enabled });
}

/** Does nothing while the hub is down: its return loads again. */
async function loadActivitySharing(): Promise<void> {
  const mine = run;
  const hub = getHub();
  if (!mine || hub.state !== 'Connected') return;
  const before = applied;
  try {
    const sharing = await hub.invoke('GetActivitySharing');
    if (run === mine && applied === before) applyActivitySharing(sharing);
  } catch (error) {
    if (applied !== before) return;
    isOld = true;
    complain(
      mine,
      error,
      'Activity sharing could not be loaded',
      'Could not load activity sharing. Retry to check your saved audience.',
    );
  }
}

/** Sends what has changed since the last time, or everything. */
function publishActivity(everything = false): Promise<void> {
  const mine = run;
  return publishing(async () => {
    const hub = getHub();
    const state = useActivitySharing.getState();
    const isPossible = getDesktopBridge().activity && state.ready && hub.state === 'Connected';
    if (!mine || run !== mine || !isPossible) return;

    const { game, track } = getSharedActivity(state, useSettings.getState().hiddenActivities);
    const trackKey = JSON.stringify(track);
    try {
      if (everything || game !== mine.game) {
        await hub.invoke('SetActivity', game);
        mine.game = game;
      }
      if (run === mine && (everything || trackKey !== mine.track)) {
        await hub.invoke('SetSpotifyActivity', track);
        mine.track = trackKey;
      }
    } catch (error) {
      complain(
        mine,
        error,
        'Activity update failed',
        'Could not update your shared activity. Retry or disable sharing.',
      );
    }
  });
}

/** Begins to share what the user does. Gives the function that ends it. */
export function startActivitySharing(): () => void {
  if (run) return () => undefined;
  const mine: Run = {};
  run = mine;
  const hub = getHub();
  const reload = () => useActivitySharing.getState().retry();
  const showNewAudience = () => {
    hub
      .invoke('RequestPresence')
      .catch(error =>
        complain(
          mine,
          error,
          'Activity audience could not be refreshed',
          'Could not refresh activity visibility. Retry to refresh your audience.',
        ),
      );
  };

  const stop = combineStops([
    subscribeHubEvents({
      ActivitySharingChanged: applyActivitySharing,
      // These change who may see what.
      FriendsChanged: showNewAudience,
      MembersChanged: showNewAudience,
      ServersChanged: showNewAudience,
    }),
    subscribeHubReconnected(reload),
    reloadWhileMissing(() => isOld, loadActivitySharing),
    useActivitySharing.subscribe((now, before) => {
      const watched = ['game', 'spotify', 'sharing', 'ready'] as const;
      if (watched.some(field => now[field] !== before[field])) void publishActivity();
    }),
    useSettings.subscribe((now, before) => {
      if (now.hiddenActivities !== before.hiddenActivities) void publishActivity();
    }),
    detectActivity({
      game(name) {
        const game = name !== null && isActivityName(name) ? name : null;
        useActivitySharing.setState({ game });
        if (game !== null) useSettings.getState().rememberActivity(game);
      },
      track: spotify => useActivitySharing.setState({ spotify }),
      gameFailed: error =>
        complain(
          mine,
          error,
          'Game detection failed',
          'Could not read desktop game activity. Restart Quorvel to retry detection.',
        ),
      trackFailed: error =>
        complain(
          mine,
          error,
          'Spotify detection failed',
          'Could not read Spotify activity. Game detection is still active.',
        ),
    }),
  ]);
  // Somebody who came by a link may have new friends already, or a new server.
  if (hub.state === 'Connected') showNewAudience();
  void ignoreFailure(startHub().then(reload), 'it is loaded when the hub is up');
  const repeating = setInterval(publishActivity, ACTIVITY_REPUBLISH_MS, true);

  return () => {
    if (run !== mine) return;
    run = null;
    clearInterval(repeating);
    stop();
    useActivitySharing.setState(START);
  };
}
