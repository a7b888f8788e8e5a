import { create } from 'zustand';
import type { ActivitySharing } from '#contract/people/activity.ts';
import type { SpotifyActivity } from '#contract/people/presence.ts';
import { isActivityName } from '#rules/activityNames.ts';
import { createQueue, ignoreFailure } from '../../async.ts';
import { getHub, startHub, subscribeHubReconnected } from '../../hub/chatHub.ts';
import { subscribeHubEvents } from '../../hub/subscribeHubEvents.ts';
import { combineStops } from '../../listeners.ts';
import { getDesktopBridge } from '../../platform/desktopBridge.ts';
import { storeSettings, useSettings } from '../../settings/settings.ts';
import { detectActivity } from './desktopActivity.ts';
import { DEFAULT_SHARING, getSharedActivity } from './sharedActivity.ts';

type SharingData = {
  /** The game or app that the user is running. */
  readonly game: string | null;
  /** The track that is playing. */
  readonly spotify: SpotifyActivity | null;
  readonly sharing: ActivitySharing;
  /** True once the server has sent with whom the user shares their activity. Before that, nothing is published. */
  readonly ready: boolean;
  /** A save is running. */
  readonly busy: boolean;
  readonly error: string | null;
};

type SharingActions = {
  /** The change shows once the server has saved it. */
  save(sharing: ActivitySharing): Promise<void>;
  /** Loads the sharing choice again and publishes the user's activity. */
  retry(): Promise<void>;
};

/** How often unchanged activity is published again. */
const ACTIVITY_REPUBLISH_MS = 90_000;

const INITIAL_STATE: SharingData = {
  game: null,
  spotify: null,
  sharing: DEFAULT_SHARING,
  ready: false,
  busy: false,
  error: null,
};

/** The last game and track published since the start. The track is stored as JSON. */
type Run = { game?: string | null; track?: string };

/** Set from start to stop. Responses for an earlier run are ignored. */
let run: Run | null = null;

/** Increases with every record that is applied. If it has changed since a request was sent, the response is outdated. */
let appliedCount = 0;

const enqueue = createQueue();

/** The user's activity on this device, and with whom they share it. */
export const useActivitySharing = create<SharingData & SharingActions>()((set, get) => ({
  ...INITIAL_STATE,
  async save(sharing) {
    const thisRun = run;
    if (!thisRun || get().busy) return;
    const before = appliedCount;
    set({ busy: true, error: null });
    try {
      const stored = await getHub().invoke('SetActivitySharing', sharing);
      if (run === thisRun && appliedCount === before) applyActivitySharing(stored);
    } catch (error) {
      showError(
        thisRun,
        error,
        'Activity sharing could not be saved',
        'Could not confirm activity sharing was saved. Retry to check your saved audience.',
      );
    }
    if (run === thisRun) set({ busy: false });
  },
  async retry() {
    await loadActivitySharing();
    await publishActivity(true);
  },
}));

function showError(thisRun: Run, error: unknown, log: string, text: string): void {
  console.error(log, error);
  if (run === thisRun) useActivitySharing.setState({ error: text });
}

export function applyActivitySharing(sharing: ActivitySharing): void {
  appliedCount += 1;
  useActivitySharing.setState({ sharing, ready: true, error: null });
  storeSettings({ shareActivity: sharing.enabled });
}

/** Does nothing while offline: this runs again on reconnect. */
async function loadActivitySharing(): Promise<void> {
  const thisRun = run;
  const hub = getHub();
  if (!thisRun || hub.state !== 'Connected') return;
  const before = appliedCount;
  try {
    const sharing = await hub.invoke('GetActivitySharing');
    if (run === thisRun && appliedCount === before) applyActivitySharing(sharing);
  } catch (error) {
    if (appliedCount !== before) return;
    showError(
      thisRun,
      error,
      'Activity sharing could not be loaded',
      'Could not load activity sharing. Retry to check your saved audience.',
    );
  }
}

/** Publishes what has changed since the last time, or everything. */
function publishActivity(everything = false): Promise<void> {
  const thisRun = run;
  return enqueue(async () => {
    const hub = getHub();
    const state = useActivitySharing.getState();
    const isPossible = getDesktopBridge().activity && state.ready && hub.state === 'Connected';
    if (!thisRun || run !== thisRun || !isPossible) return;

    const { game, track } = getSharedActivity(state, useSettings.getState().hiddenActivities);
    const trackKey = JSON.stringify(track);
    try {
      if (everything || game !== thisRun.game) {
        await hub.invoke('SetActivity', game);
        thisRun.game = game;
      }
      if (run === thisRun && (everything || trackKey !== thisRun.track)) {
        await hub.invoke('SetSpotifyActivity', track);
        thisRun.track = trackKey;
      }
    } catch (error) {
      showError(
        thisRun,
        error,
        'Activity update failed',
        'Could not update your shared activity. Retry or disable sharing.',
      );
    }
  });
}

/** Starts to share the user's activity. Returns a function that stops it. */
export function startActivitySharing(): () => void {
  if (run) return () => undefined;
  const thisRun: Run = {};
  run = thisRun;
  const hub = getHub();
  const reload = () => useActivitySharing.getState().retry();
  const showNewAudience = () => {
    hub
      .invoke('RequestPresence')
      .catch(error =>
        showError(
          thisRun,
          error,
          'Activity audience could not be refreshed',
          'Could not refresh activity visibility. Retry to refresh your audience.',
        ),
      );
  };

  const stop = combineStops([
    subscribeHubEvents({
      ActivitySharingChanged: applyActivitySharing,
      // Each of these events can change who sees whose activity.
      FriendsChanged: showNewAudience,
      MembersChanged: showNewAudience,
      ServersChanged: showNewAudience,
    }),
    subscribeHubReconnected(reload),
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
        showError(
          thisRun,
          error,
          'Game detection failed',
          'Could not read desktop game activity. Restart Quorvel to retry detection.',
        ),
      trackFailed: error =>
        showError(
          thisRun,
          error,
          'Spotify detection failed',
          'Could not read Spotify activity. Game detection is still active.',
        ),
    }),
  ]);
  void ignoreFailure(startHub().then(reload), 'it is loaded once the hub connects');
  const repeating = setInterval(publishActivity, ACTIVITY_REPUBLISH_MS, true);

  return () => {
    if (run !== thisRun) return;
    run = null;
    clearInterval(repeating);
    stop();
    useActivitySharing.setState(INITIAL_STATE);
  };
}
