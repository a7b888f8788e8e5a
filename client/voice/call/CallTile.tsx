import type { PublicUser } from '#contract/people/session.ts';
import { useAuth } from '#core/session/auth.ts';
import { getAvatarProps } from '#parts/avatarProps.ts';
import { PersonTile } from '../stage/PersonTile.tsx';
import type { TalkTile } from '../stage/tiles.ts';
import type { UserMenuTarget } from '../UserMenu.tsx';
import styles from './callScreen.module.css';

type CallTileProps = {
  tile: TalkTile;
  other: PublicUser;
  /** True if the other person is sharing a screen, even if another tile shows it. */
  hasStream: boolean;
  /** True if the tile fills the whole call. */
  isFull?: boolean;
  covering?: boolean;
  onPress(): void;
  onWatch?(): void;
  onMenu(target: UserMenuTarget): void;
};

/** A tile for one of the two people in the call, or for a screen that they share. */
export function CallTile(props: CallTileProps) {
  const { tile, other, hasStream, isFull, covering, onPress, onWatch, onMenu } = props;
  const user = useAuth(state => state.user);
  const isOwn = tile.connectionId === null;
  return (
    <PersonTile
      talkKind="direct"
      tile={tile}
      face={getAvatarProps(isOwn ? (user ?? undefined) : other)}
      covering={covering}
      className={isFull ? styles.full : undefined}
      onPress={onPress}
      onWatch={onWatch}
      onMenu={
        isOwn ? undefined : at => onMenu({ ...at, userId: other.id, name: other.displayName, hasStream })
      }
    />
  );
}
