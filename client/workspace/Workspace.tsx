/*
 * Renders the app's main window: the channel and member drawers, Home or the server's main column,
 * the dialogs and the overlays. When the module loads, it registers the screens and resets
 * navigation, before any component here renders. `Workspace` then starts the background listeners
 * on mount and stops them together on unmount, while `homeView` in the navigation store decides
 * between Home and the server columns. `AfterFirstScreen` preloads the lazy columns once the
 * conversations have loaded or a time limit has passed.
 */
import { useEffect, useState } from 'react';
import { nextFrame } from '#core/async.ts';
import { loadAhead } from '#core/lazy/lazyCode.ts';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { combineStops } from '#core/listeners.ts';
import { conversations } from '#core/messages/conversations.ts';
import { followServer } from '#core/navigation/followServer.ts';
import { subscribeNavigation } from '#core/navigation/goTo.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { getScreen, openDialog, registerScreens } from '#core/navigation/screens.ts';
import { MEMBERS_OVER_CHAT, PHONE, useMediaQuery } from '#core/page/widths.ts';
import { useServers } from '#core/servers/servers.ts';
import { useKeybinds } from '#core/settings/keybindActions.ts';
import { useSettings } from '#core/settings/settings.ts';
import { HoveredProfile } from '#parts/profile/ProfileHover.tsx';
import { RoomWorkspace } from '#rooms/host/RoomWorkspace.tsx';
import { isLayerOpen } from '#ui/layers/layerStack.ts';
import { ContainedColumn } from '#ui/notices/ContainedColumn.tsx';
import { installBackgroundPowerSave } from './backgroundPowerSave.ts';
import { closeOverlays } from './closeOverlays.ts';
import { Dialogs } from './dialogs/Dialogs.tsx';
import { Drawer } from './drawers/Drawer.tsx';
import { followSwipes } from './drawers/followSwipes.ts';
import { firstOverlays } from './firstOverlays.ts';
import { followBack } from './followBack.ts';
import { followVoice } from './followVoice.ts';
import { HeaderUpdater } from './HeaderUpdater.tsx';
import { ContainedOverlay, Overlays } from './Overlays.tsx';
import { Rail } from './rail/Rail.tsx';
import { screens } from './screens.ts';
import { OwnPanel } from './sidebar/OwnPanel.tsx';
import { startClient } from './startClient.ts';
import { subscribeSwitcherKey } from './switcher/subscribeSwitcherKey.ts';
import { VisibleContentTracker } from './VisibleContentTracker.tsx';
import { startWhatsNew } from './whatsNew.ts';
import styles from './workspace.module.css';

// Must run before the first render, because `Workspace` looks up the view for Home with
// `getScreen('home')`.
registerScreens(screens);
useNavigation.getState().reset();

/** The columns of a server. The app opens at Home, so these load after the first screen. */
const Sidebar = lazyComponent(() => import('./sidebar/Sidebar.tsx'), 'next');
const MainColumn = lazyComponent(() => import('./main/MainColumn.tsx'), 'next');
const MembersPanel = lazyComponent(() => import('./members/MembersPanel.tsx'), 'next');

/**
 * In the same group as the server columns, but rendered by `AfterFirstScreen` as soon as its start
 * time has come.
 */
const FollowUp = lazyComponent(() => import('./FollowUp.tsx'), 'next');

/** Preloading starts after this time at the latest, even if the first screen is still loading. */
const NEXT_MS = 2_000;
/**
 * Counts from mount, whether or not the first screen is complete.
 */
const SOON_MS = 5_000;

/** Preloads code that the user is likely to need, but not before the first screen is complete. */
function AfterFirstScreen() {
  const [isTime, setIsTime] = useState(false);
  // Only `undefined` means that the conversations are still loading. An empty list counts as
  // complete.
  const isComplete = conversations.store(({ data }) => data !== undefined);
  useEffect(() => {
    // Can run more than once. If the conversations arrive after 500 ms, the first timer is
    // cancelled, `start` runs after the next frame and again when the new timer ends at about 2500
    // ms. Setting the same state again changes nothing.
    const start = () => {
      setIsTime(true);
      void loadAhead('next');
    };
    if (isComplete) void nextFrame().then(start);
    const next = setTimeout(start, NEXT_MS);
    return () => clearTimeout(next);
  }, [isComplete]);
  useEffect(() => {
    // `setTimeout` passes its third argument on, so this calls `loadAhead('soon')`.
    const soon = setTimeout(loadAhead, SOON_MS, 'soon');
    return () => clearTimeout(soon);
  }, []);
  return isTime && <FollowUp />;
}

/**
 * Clears the drawer as well, so that Home doesn't appear beneath an open one.
 */
const showHome = () => useNavigation.setState({ homeView: true, drawer: null });

/**
 * On a phone, the channels are in a drawer, so it has to be opened for the user to see them. The
 * width is checked at each call, so a resized window gets the right result.
 */
function showServers(): void {
  useNavigation.setState({ homeView: false, drawer: matchMedia(PHONE).matches ? 'channels' : null });
}

export function Workspace() {
  useKeybinds(isLayerOpen);
  // Each call returns its own stop function, and React runs the combined one on unmount. `reset`
  // is listed without being called, so it runs with the stops and not on mount.
  useEffect(
    () =>
      combineStops([
        startClient(),
        followServer(),
        followVoice(),
        subscribeNavigation(closeOverlays),
        followSwipes(),
        followBack(),
        startWhatsNew(),
        subscribeSwitcherKey(),
        installBackgroundPowerSave(),
        useNavigation.getState().reset,
      ]),
    [],
  );
  const homeView = useNavigation(state => state.homeView);
  const channelsSide = useSettings(state => state.channelsSide);
  const membersSide = useSettings(state => state.membersSide);
  const Home = getScreen('home');
  return (
    <>
      <RoomWorkspace
        className={styles.columns}
        data-channels={channelsSide}
        data-members={membersSide}
        onHome={showHome}
        onServers={showServers}
        onSettings={() => openDialog('settings', { page: 'appearance' })}
      >
        <Drawer name="channels">
          <ContainedColumn>
            <Rail />
          </ContainedColumn>
          {!homeView && <Sidebar />}
        </Drawer>
        {homeView ? <Home userPanel={<OwnPanel />} /> : <Main />}
        {!homeView && <Members />}
        <HeaderUpdater />
        <VisibleContentTracker />
        <ContainedOverlay>
          <HoveredProfile />
        </ContainedOverlay>
        <Dialogs />
      </RoomWorkspace>
      <Overlays views={firstOverlays} />
      <AfterFirstScreen />
    </>
  );
}

/**
 * Subscribes to the selected channel here and not in `Workspace`, so that switching channels
 * doesn't by itself render the whole window again.
 */
function Main() {
  const channelId = useNavigation(state => state.selectedChannelId);
  return (
    <ContainedColumn className="sheet main" record={channelId}>
      <MainColumn />
    </ContainedColumn>
  );
}

function Members() {
  const isEnabled = useSettings(state => state.showMembers);
  const isNarrow = useMediaQuery();
  const isAside = useMediaQuery(MEMBERS_OVER_CHAT);
  const isOpen = useNavigation(state => state.drawer === 'members');
  const serverId = useServers(state => state.currentId);
  // Where the members appear over the chat, the open drawer decides. Elsewhere, the saved setting
  // does.
  const isShown = isAside ? isOpen : isEnabled;
  // A narrow window keeps the drawer mounted even while it is closed. In a wide window with
  // `showMembers` off, both conditions are false and nothing is mounted.
  return (
    (isShown || isNarrow) && (
      <Drawer name="members">
        <ContainedColumn className={`sheet sidecolumn ${styles.members}`} record={serverId}>
          <MembersPanel />
        </ContainedColumn>
      </Drawer>
    )
  );
}
