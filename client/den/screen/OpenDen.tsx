/*
 * Puts the open den on screen: the shared `Lounge` with the den's data, and around it the dialogs,
 * the editor and a notice line. The session supplies the saved den, the draft and the photos, and
 * the draft is shown while there is one. Objects in the room report back through callbacks, which
 * set `panel`, and that one value decides which dialog is rendered. Decorating and panels exclude
 * each other: `open` does nothing during decorating, and starting to decorate closes the panel.
 */
import { useCallback, useEffect, useLayoutEffect, useMemo, useState } from 'react';
import type { People } from '#chat/people.ts';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { useMusic } from '#core/music/music.ts';
import { emitWindowEvent } from '#core/page/windowEvents.ts';
import { useTemporary } from '#core/time/useTemporary.ts';
import { setCurrentDen, setDenPhotos } from '#rooms/currentDen.ts';
import Lounge from '#rooms/overlay/Lounge.tsx';
import { denGameTables } from '#rules/den/seats/denSeats.ts';
import { Glass } from '#ui/glass/Glass.tsx';
import { buildDenRoom } from '../furnishing/buildDenRoom.ts';
import { useRadarData } from '../panels/radar/useRadarData.ts';
import { DenActions } from './actions/DenActions.tsx';
import { NowPlayingStrip } from './actions/NowPlayingStrip.tsx';
import styles from './den.module.css';
import type { DenSession } from './session/denSession.ts';
import { useDenKey } from './useDenKey.ts';

const Decorating = lazyComponent(() => import('./Decorating.tsx'));
const RecordPlayerDialog = lazyComponent(() => import('../panels/music/RecordPlayerDialog.tsx'));
const GuestbookDialog = lazyComponent(() => import('../panels/guestbook/GuestbookDialog.tsx'));
const TelescopeDialog = lazyComponent(() => import('../panels/telescope/TelescopeDialog.tsx'));
const RadarDashboard = lazyComponent(() => import('../panels/radar/RadarDashboard.tsx'));
const PhotoBoardViewer = lazyComponent(() => import('../panels/board/PhotoBoardViewer.tsx'));

/**
 * Preloaded for everyone once the den is open. `Decorating` is left out, since only the owner
 * needs it.
 */
const PANELS = [RecordPlayerDialog, GuestbookDialog, TelescopeDialog, RadarDashboard, PhotoBoardViewer];

const NOTICE_MS = 4_000;

/** The panel that an object in the room has opened. A number is the index of a photo board in the den's items. */
type DenPanel = 'music' | 'guestbook' | 'stars' | 'dashboard' | number;

type OpenDenProps = {
  readonly denSession: DenSession;
  readonly name: string;
  readonly ownerId: string;
  readonly ownerName: string;
  readonly userId: string;
  readonly usersById: People;
  onClose(): void;
  /** Called when the visit ends without the user leaving. */
  onOver(): void;
};

/** The den that the user is in: its 3D room, and the panels that objects in the room open. */
export default function OpenDen(props: OpenDenProps) {
  const { denSession, name, ownerId, ownerName, userId, usersById, onClose, onOver } = props;
  const isOwner = ownerId === userId;
  const { den: saved, draft, photos, notesVersion, tracksVersion } = denSession.useDenSessionState();
  // The draft comes first, so the room shows edits before they are saved.
  const shown = draft ?? saved;
  const isDecorating = draft !== null;
  const key = useDenKey({ den: shown, photos, isDecorating });
  // Stores the den and its photos for the 3D scene, which is created later.
  useLayoutEffect(() => {
    // A layout effect runs before ordinary effects and before the browser paints, so code that
    // starts later finds the current den.
    if (shown) setCurrentDen(shown);
    setDenPhotos(photos);
  }, [shown, photos]);
  useEffect(() => {
    for (const later of PANELS) later.preload();
    if (isOwner) Decorating.preload();
  }, [isOwner]);

  const [panel, setPanel] = useState<DenPanel | null>(null);
  // Ignores requests while decorating, when a click on an object should not bring up its panel.
  const open = (next: DenPanel) => {
    if (!isDecorating) setPanel(next);
  };
  // Used by all the dialogs. The event tells the page that looking around may go on. Code that
  // calls `setPanel(null)` directly doesn't send it.
  const close = useCallback(() => {
    setPanel(null);
    emitWindowEvent('den:resume-look');
  }, []);
  const [notice, showNotice] = useTemporary<string>(NOTICE_MS);
  const radar = useRadarData(isOwner);
  const isMusicPlaying = useMusic(({ byChannel }) => {
    // Music is stored by channel, and a den's channel ID is its owner's ID. Without an entry,
    // nothing is playing.
    const music = byChannel[ownerId];
    return Boolean(music?.current && !music.paused);
  });
  // Tables that aren't saved yet don't exist on the server.
  const tables = useMemo(() => (saved ? denGameTables(saved) : []), [saved]);
  // Checks the type rather than truthiness, because 0 is a valid index. If the item is gone or has
  // no pins, this is undefined and no viewer appears.
  const pins = typeof panel === 'number' ? shown?.items[panel]?.pins : undefined;
  // Stands after all the hooks, which must run in the same order on every render, also before the
  // den has loaded.
  if (!shown) return null;
  return (
    <>
      <Lounge
        channelId={ownerId}
        channelName={name}
        roomTheme="Den"
        userId={userId}
        usersById={usersById}
        onClose={onClose}
        onOver={onOver}
        onRequestLeave={onClose}
        onSession={denSession.followRoom}
        onMemories={denSession.updateMemories}
        den={{
          key,
          data: shown,
          build: buildDenRoom,
          tables,
          dashboard: {
            text: radar.boardText,
            onOpen: isOwner && !isDecorating ? () => open('dashboard') : undefined,
          },
          isMusicPlaying,
          isDecorating,
          // A negative index means no board and closes whatever panel is open. Others go through
          // `open` and so are ignored while decorating.
          onBoard: index => (index < 0 ? setPanel(null) : open(index)),
          onMusic: () => open('music'),
          // Two actions open panels. The rest are effects played through the session at the given
          // item, and anything but `confetti` becomes `feed`.
          onAction(action, itemIndex) {
            if (action === 'guestbook') open('guestbook');
            else if (action === 'stargaze') open('stars');
            else denSession.playEffect(action === 'confetti' ? 'confetti' : 'feed', itemIndex);
          },
        }}
        headerExtras={
          <DenActions
            denSession={denSession}
            den={{ ownerId, ownerName }}
            isOwner={isOwner}
            isMusicPlaying={isMusicPlaying}
            onOpen={open}
            onDecorate={() => {
              // `open` only blocks new panels, so one that is already open has to be closed here,
              // or it would stay over the editor.
              setPanel(null);
              denSession.decorate();
            }}
            showNotice={showNotice}
          />
        }
      >
        {!isDecorating && panel !== 'music' && (
          <NowPlayingStrip ownerId={ownerId} onOpen={() => open('music')} />
        )}
        {pins && typeof panel === 'number' && (
          <PhotoBoardViewer
            pins={pins}
            owner={isOwner}
            onClose={close}
            onMove={isOwner ? (from, to) => denSession.movePhoto(panel, { from, to }) : undefined}
          />
        )}
      </Lounge>
      {isDecorating && <Decorating denSession={denSession} onClose={denSession.stopDecorating} />}
      <div className={styles.notice} role="status">
        {notice && <Glass>{notice}</Glass>}
      </div>
      {panel === 'music' && (
        <RecordPlayerDialog ownerId={ownerId} owner={isOwner} version={tracksVersion} onClose={close} />
      )}
      {panel === 'guestbook' && <GuestbookDialog ownerId={ownerId} version={notesVersion} onClose={close} />}
      {panel === 'stars' && <TelescopeDialog onClose={close} />}
      {panel === 'dashboard' && <RadarDashboard data={radar} onClose={close} />}
    </>
  );
}
