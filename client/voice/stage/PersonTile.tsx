import { Monitor } from 'lucide-react';
import { type MouseEvent, type ReactNode, useRef } from 'react';
import { Button } from '#ui/controls/Button.tsx';
import { keepFocus } from '#ui/controls/keepFocus.ts';
import { Glass, Tile } from '#ui/glass/Glass.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import type { Point } from '#ui/layers/placement.ts';
import { useMenuAt } from '#ui/layers/useMenuAt.ts';
import { Avatar } from '#ui/people/Avatar.tsx';
import { ClipButton } from '../clips/ClipButton.tsx';
import { useTalk } from '../stores/talkOf.ts';
import type { TalkKind } from '../talk/talkState.ts';
import { useLinkTrouble } from './linkTrouble.ts';
import { MutedByYou } from './MutedByYou.tsx';
import { PersonMarks } from './PersonMarks.tsx';
import { StreamVideo } from './StreamVideo.tsx';
import styles from './stage.module.css';
import { getSoundState, type TalkTile } from './tiles.ts';
import { setWatching } from './watching.ts';

export type Face = {
  readonly name: string;
  readonly src?: string | null;
  readonly color?: string | null;
};

type PersonTileProps = {
  talkKind: TalkKind;
  tile: TalkTile;
  face: Face;
  /** Fills the tile with the video, even if that cuts off its edges. */
  covering?: boolean;
  className?: string;
  onPress?(): void;
  /** Called when the user starts to watch this screen. */
  onWatch?(): void;
  /** Missing for the user's own tile. */
  onMenu?(at: Point): void;
  /** Shown next to the name. */
  marks?: ReactNode;
};

/** Someone in a call or voice channel, or a screen that they share. Lights up while they speak. */
export function PersonTile(props: PersonTileProps) {
  const { talkKind, tile, face, covering, className, onPress, onWatch, onMenu, marks } = props;
  const { connectionId, kind, stream, awaitsWatching } = tile;
  const isSpeaking = useTalk(talkKind, talk => getSoundState(talk, connectionId).speaking);
  const trouble = useLinkTrouble(talkKind, connectionId);
  const menu = useMenuAt(at => onMenu?.(at));
  const isOwn = connectionId === null;
  // The pressed button disappears. If it was pressed with the keyboard, the tile gets the focus.
  const wasOffered = useRef(false);
  const watch = ({ currentTarget }: MouseEvent) => {
    wasOffered.current = currentTarget === document.activeElement;
    setWatching(talkKind, tile, true);
    onWatch?.();
  };
  const stayHere = (button: HTMLButtonElement | null) => {
    if (!button || !wasOffered.current) return;
    wasOffered.current = false;
    button.focus({ preventScroll: true });
  };
  return (
    <Tile
      {...(onMenu && menu)}
      speaking={isSpeaking && !trouble}
      color={face.color ?? undefined}
      className={joinClasses(styles.tile, styles[kind ?? 'face'], covering && styles.covering, className)}
    >
      {awaitsWatching ? (
        <div className={styles.offer}>
          <Monitor />
          <b className="heading">
            {face.name}
            <span> is sharing their screen</span>
          </b>
          <Button kind="primary" onMouseDown={keepFocus} onClick={watch}>
            Watch Now
          </Button>
        </div>
      ) : (
        // The avatar is also shown until a camera has sent its first video.
        kind !== 'screen' && <Avatar {...face} />
      )}
      {stream && !awaitsWatching && <TileVideo talkKind={talkKind} tile={tile} stream={stream} />}
      {onPress && !awaitsWatching && (
        <button
          ref={stayHere}
          type="button"
          className={styles.press}
          data-tile={tile.id}
          aria-label={kind === 'screen' ? `${face.name} is sharing their screen` : face.name}
          onClick={onPress}
        />
      )}
      {kind === 'screen' && !isOwn && stream && !awaitsWatching && (
        <ClipButton
          talkKind={talkKind}
          screen={{ userId: tile.userId, stream }}
          name={face.name}
          className={styles.clip}
        />
      )}
      <div className={styles.marks}>
        <Glass small>
          <PersonMarks talkKind={talkKind} connectionId={connectionId} />
          {kind === 'screen' && <Monitor className="icon-small" />}
          <span className="truncate">
            {face.name}
            {isOwn && ' (you)'}
          </span>
        </Glass>
        <MutedByYou userId={tile.userId} className="glass small" />
        {marks}
      </div>
      {/* In a call, the call screen already shows that the other person's link has trouble. */}
      {trouble && talkKind === 'voice' && (
        <Glass small className={styles.trouble}>
          {trouble}
        </Glass>
      )}
    </Tile>
  );
}

function TileVideo({
  talkKind,
  tile,
  stream,
}: Pick<PersonTileProps, 'talkKind' | 'tile'> & { stream: MediaStream }) {
  const isFacingUser = useTalk(talkKind, talk => talk.cameraFacing === 'user');
  const isOwn = tile.connectionId === null;
  return (
    <StreamVideo stream={stream} remote={!isOwn} mirrored={isOwn && tile.kind === 'camera' && isFacingUser} />
  );
}
