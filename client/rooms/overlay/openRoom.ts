import type { People } from '#chat/people.ts';
import type { RoomTheme } from '#contract/places/servers.ts';
import { combineStops } from '#core/listeners.ts';
import { subscribeWindowEvent } from '#core/page/windowEvents.ts';
import { isBlocked } from '#core/people/blocks.ts';
import { useLoungePresence } from '#core/people/loungePresence.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { getFailureText } from '#core/requests/failure.ts';
import { useServers } from '#core/servers/servers.ts';
import { useVoice } from '#voice/stores/voice.ts';
import type { CreateLoungeScene, DenServices } from '../scene/loungeScene.ts';
import { createLoungeSession } from '../session/createLoungeSession.ts';
import type { LoungeSession } from '../session/loungeSession.ts';
import { subscribeRoomEvents } from '../session/subscribeRoomEvents.ts';
import type { RoomViewStore } from './roomView.ts';
import { createAvatarInfos } from './running/avatarInfos.ts';
import { offerTv } from './running/offerTv.ts';
import { setVolumeByDistance } from './running/setVolumeByDistance.ts';
import { createStatusLine } from './running/statusLine.ts';
import { syncTv } from './running/syncTv.ts';

type OpenRoomSetup = {
  readonly container: HTMLElement;
  /** Receives everything that the controls show. */
  readonly view: RoomViewStore;
  readonly channelId: string;
  readonly userId: string;
  readonly theme: RoomTheme;
  /** Undefined outside dens. */
  readonly den?: DenServices;
  readonly createScene: CreateLoungeScene;
  people(): People;
  /** Called before the room connects, to subscribe to its events. */
  onSession?(session: LoungeSession): void;
  /** Called when the server closes the room, or the user leaves its voice channel. */
  onOver(): void;
};

function getVoiceServer() {
  const { serverId } = useVoice.getState();
  const server = useServers.getState().servers.find(({ id }) => id === serverId);
  if (!server) return undefined;
  const { name, iconUrl, bannerUrl } = server;
  return { name, iconUrl: iconUrl && getMediaUrl(iconUrl), bannerUrl: bannerUrl && getMediaUrl(bannerUrl) };
}

/** Creates the room's 3D scenes, one for each theme that is shown. */
function createScenes(setup: OpenRoomSetup, session: LoungeSession, onStatus: (text: string) => void) {
  const { container, view, createScene, den } = setup;
  const userInfo = createAvatarInfos(setup.userId, setup.people);

  /** Throws on devices without 3D. */
  function show(theme: RoomTheme) {
    const { cameraView, isFirstPerson, isTvFocused } = view.getState();
    const scene = createScene({
      container,
      session,
      theme,
      userInfo,
      onStatus,
      onFirstPicture: () => view.setState({ isSeen: true }),
      onPrompt: prompt => view.setState({ prompt }),
      onViewChange: changed => view.setState({ cameraView: changed }),
      onHint: hint => view.setState({ hint }),
      onScreenFocusChange: focused => view.setState({ isTvFocused: focused }),
      onTvAnchor: anchor => view.getState().placeTvControls?.(anchor),
      onTvGain(gain) {
        if (Math.abs(gain - view.getState().tvGain) >= 0.01) view.setState({ tvGain: gain });
      },
      server: getVoiceServer(),
      den,
    });
    scene.setView(cameraView);
    scene.setFirstPerson(isFirstPerson);
    if (isTvFocused) scene.setScreenFocus(true);
    view.setState({ scene, sceneError: '' });
    // The theme may change while the user is typing. If the scene took the focus, the next keys would make the user walk,
    // sit down or open the tablet.
    if (!container.parentElement?.querySelector('input:focus, textarea:focus')) scene.focus();
  }

  function remove() {
    const { scene } = view.getState();
    // Updates the view first, so that no component uses the disposed scene.
    view.setState({ scene: null, prompt: null });
    scene?.dispose();
  }
  return { show, remove };
}

const CHECK_EVERY_MS = 100;

/** Keeps `isSeated` up to date. It doesn't change while the connection is briefly down. */
function followSeat(session: LoungeSession, view: RoomViewStore): () => void {
  const timer = setInterval(() => {
    if (!session.self) return;
    const isSeated = session.self.seat !== null;
    if (view.getState().isSeated !== isSeated) view.setState({ isSeated });
  }, CHECK_EVERY_MS);
  return () => clearInterval(timer);
}

/** Enters a 3D room, and stays connected until `close` is called. If entering fails, the voice call continues. */
export function openRoom(setup: OpenRoomSetup) {
  const { view, channelId, userId, den, onOver } = setup;
  const statusLine = createStatusLine(status => view.setState({ status }));
  const sceneStatusLine = createStatusLine(sceneStatus => view.setState({ sceneStatus }));
  const presence = useLoungePresence.getState();

  const session: LoungeSession = createLoungeSession({
    channelId,
    userId,
    joinMethod: den ? 'JoinDen' : 'Join',
    status: statusLine.update,
    count() {
      const avatars = [...session.avatars.values()];
      view.setState({ avatars });
      // While offline, this list is empty, so the rest of the app keeps what it knows about who is in the room.
      if (avatars.length > 0) presence.setPresence(channelId, new Set(avatars.map(avatar => avatar.userId)));
    },
    exit: onOver,
    // While offline, the video continues and the messages stay readable. The server sends both again after the next join.
    videoChanged(video) {
      if (video) view.setState({ video });
    },
    queueChanged: queue => view.setState({ queue }),
    chatChanged(messages) {
      if (messages.length > 0 || session.chatHistoryComplete) view.setState({ messages });
    },
    onNewChat({ userId: authorId, content }) {
      if (!isBlocked(authorId)) view.getState().scene?.showChat(authorId, content);
    },
  });
  view.setState({ session });
  setup.onSession?.(session);

  const reloadMemories = () =>
    view.setState(({ memoriesVersion }) => ({ memoriesVersion: memoriesVersion + 1 }));

  const scenes = createScenes(setup, session, sceneStatusLine.update);
  const stop = combineStops([
    offerTv(session),
    session.subscribeJoined(reloadMemories),
    subscribeRoomEvents(session.connection, {
      MemoriesChanged: reloadMemories,
      DenEffect: ({ kind, index }) => view.getState().scene?.denEffect(kind, index),
    }),
    setVolumeByDistance(session, setup.people),
    syncTv(session),
    followSeat(session, view),
    useVoice.subscribe((voice, before) => {
      // Calls `onOver` only once, because the user may choose to stay, for example with unsaved changes to their den.
      if (voice.channelId !== channelId && before.channelId === channelId) onOver();
    }),
    subscribeWindowEvent('den:resume-look', () => view.getState().scene?.resumeMouseLook()),
  ]);

  let hasScene = true;
  try {
    scenes.show(setup.theme);
  } catch (failure) {
    console.warn('[lounge] No 3D here.', failure);
    hasScene = false;
    statusLine.update('3D is unavailable on this device. Your regular voice call is still connected.');
    // Even without a 3D scene, the room needs the focus, so that Escape closes it.
    setup.container.tabIndex = -1;
    setup.container.focus();
  }
  if (hasScene)
    session
      .start()
      .catch(failure => statusLine.update(getFailureText(failure, 'Could not enter lounge.'), true));

  return {
    changeTheme(theme: RoomTheme) {
      if (!hasScene) return;
      scenes.remove();
      sceneStatusLine.update('');
      try {
        scenes.show(theme);
      } catch (failure) {
        console.warn('[lounge] No such room here.', failure);
        view.setState({ sceneError: 'Could not load this room theme.' });
      }
    },
    close() {
      stop();
      statusLine.stop();
      sceneStatusLine.stop();
      void session.stop();
      if (view.getState().avatars.length > 0) presence.clearPresence(channelId);
      scenes.remove();
    },
  };
}
