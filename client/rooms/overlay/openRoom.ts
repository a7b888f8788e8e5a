import type { People } from '#chat/people.ts';
import type { RoomTheme } from '#contract/places/servers.ts';
import { together } from '#core/listeners.ts';
import { isBlocked } from '#core/people/blocks.ts';
import { useLoungePresence } from '#core/people/loungePresence.ts';
import { mediaUrl } from '#core/platform/origins.ts';
import { failureText } from '#core/requests/failure.ts';
import { useServers } from '#core/servers/servers.ts';
import { hear } from '#core/windowEvents.ts';
import { useVoice } from '#voice/stores/voice.ts';
import type { CreateLoungeScene, DenServices } from '../scene/loungeScene.ts';
import { createLoungeSession } from '../session/createLoungeSession.ts';
import { hearRoom } from '../session/hearRoom.ts';
import type { LoungeSession } from '../session/loungeSession.ts';
import type { RoomViewStore } from './roomView.ts';
import { avatarInfos } from './running/avatarInfos.ts';
import { hearByDistance } from './running/hearByDistance.ts';
import { offerTv } from './running/offerTv.ts';
import { createStatusLine } from './running/statusLine.ts';
import { syncTv } from './running/syncTv.ts';

type OpenRoomSetup = {
  readonly container: HTMLElement;
  /** Is told all that happens. */
  readonly view: RoomViewStore;
  readonly channelId: string;
  readonly userId: string;
  readonly theme: RoomTheme;
  /** Only dens have them. */
  readonly den?: DenServices;
  readonly createScene: CreateLoungeScene;
  people(): People;
  /** Add handlers to its connection here: nothing has come yet. */
  onSession?(session: LoungeSession): void;
  /** The room was closed by the server, or the user has left its voice channel. */
  onOver(): void;
};

/** The pictures of the server whose room it is. */
function serverOfVoice() {
  const { serverId } = useVoice.getState();
  const server = useServers.getState().servers.find(({ id }) => id === serverId);
  if (!server) return undefined;
  const { name, iconUrl, bannerUrl } = server;
  return { name, iconUrl: iconUrl && mediaUrl(iconUrl), bannerUrl: bannerUrl && mediaUrl(bannerUrl) };
}

/** The scenes of a room, one after the other: each theme has its own. */
function createScenes(setup: OpenRoomSetup, session: LoungeSession, onStatus: (text: string) => void) {
  const { container, view, createScene, den } = setup;
  const userInfo = avatarInfos(setup.userId, setup.people);

  /** Fails where there is no 3D. */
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
      server: serverOfVoice(),
      den,
    });
    scene.setView(cameraView);
    scene.setFirstPerson(isFirstPerson);
    if (isTvFocused) scene.setScreenFocus(true);
    view.setState({ scene, sceneError: '' });
    // Another theme may come in the middle of a sentence: its rest would walk, sit down and take out the tablet.
    if (!container.parentElement?.querySelector('input:focus, textarea:focus')) scene.focus();
  }

  function remove() {
    const { scene } = view.getState();
    // Before the listeners hear of it: they must not use this scene again.
    view.setState({ scene: null, prompt: null });
    scene?.dispose();
  }
  return { show, remove };
}

const LOOK_EVERY_MS = 100;

/** Keeps the controls told whether the user sits. A connection that is away for a moment changes nothing about it. */
function followSeat(session: LoungeSession, view: RoomViewStore): () => void {
  const timer = setInterval(() => {
    if (!session.self) return;
    const isSeated = session.self.seat !== null;
    if (view.getState().isSeated !== isSeated) view.setState({ isSeated });
  }, LOOK_EVERY_MS);
  return () => clearInterval(timer);
}

/** Enters a 3D room. It stays connected until it is closed; nothing that fails here ends the voice call. */
export function openRoom(setup: OpenRoomSetup) {
  const { view, channelId, userId, den, onOver } = setup;
  const line = createStatusLine(status => view.setState({ status }));
  const sceneLine = createStatusLine(sceneStatus => view.setState({ sceneStatus }));
  const presence = useLoungePresence.getState();

  const session: LoungeSession = createLoungeSession({
    channelId,
    userId,
    joinMethod: den ? 'JoinDen' : 'Join',
    status: line.tell,
    count() {
      const avatars = [...session.avatars.values()];
      view.setState({ avatars });
      // Without a connection to the room, the rest of the app knows more about who is there.
      if (avatars.length > 0) presence.setPresence(channelId, new Set(avatars.map(avatar => avatar.userId)));
    },
    exit: onOver,
    // While the connection is away, the film goes on and what was said can be read: after the next join the server tells
    // both anew.
    videoChanged(video) {
      if (video) view.setState({ video });
    },
    chatChanged(messages) {
      if (messages.length > 0 || session.chatHistoryComplete) view.setState({ messages });
    },
    onNewChat({ userId: authorId, content }) {
      if (!isBlocked(authorId)) view.getState().scene?.showChat(authorId, content);
    },
  });
  session.onQueue = queue => view.setState({ queue });
  view.setState({ session });
  setup.onSession?.(session);

  const reloadMemories = () =>
    view.setState(({ memoriesVersion }) => ({ memoriesVersion: memoriesVersion + 1 }));

  const scenes = createScenes(setup, session, sceneLine.tell);
  const stop = together([
    offerTv(session),
    session.hearJoined(reloadMemories),
    hearRoom(session.connection, {
      MemoriesChanged: reloadMemories,
      DenEffect: ({ kind, index }) => view.getState().scene?.denEffect(kind, index),
    }),
    hearByDistance(session, setup.people),
    syncTv(session),
    followSeat(session, view),
    useVoice.subscribe((voice, before) => {
      // Only once: what asks first, such as unsaved decorating, may let the user stay.
      if (voice.channelId !== channelId && before.channelId === channelId) onOver();
    }),
    hear('den:resume-look', () => view.getState().scene?.resumeMouseLook()),
  ]);

  let hasScene = true;
  try {
    scenes.show(setup.theme);
  } catch (failure) {
    console.warn('[lounge] No 3D here.', failure);
    hasScene = false;
    line.tell('3D is unavailable on this device. Your regular voice call is still connected.');
    // Keys still belong to the room: Escape leaves it.
    setup.container.tabIndex = -1;
    setup.container.focus();
  }
  if (hasScene)
    session.start().catch(failure => line.tell(failureText(failure, 'Could not enter lounge.'), true));

  return {
    /** Shows the same people in other surroundings. */
    changeTheme(theme: RoomTheme) {
      if (!hasScene) return;
      scenes.remove();
      sceneLine.tell('');
      try {
        scenes.show(theme);
      } catch (failure) {
        console.warn('[lounge] No such room here.', failure);
        view.setState({ sceneError: 'Could not load this room theme.' });
      }
    },
    close() {
      stop();
      line.stop();
      sceneLine.stop();
      void session.stop();
      if (view.getState().avatars.length > 0) presence.clearPresence(channelId);
      scenes.remove();
    },
  };
}
