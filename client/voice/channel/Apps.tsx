/*
 * Lists the bots of a voice channel apart from the people, one row for each tile it is given. A
 * row joins three live sources: the bot's name and picture from the people map, its speaking state
 * from the voice store, and the music from a store that is keyed by channel. Opening the menu on a
 * row passes its position and the bot's identity up to the parent, which owns the menu.
 */
import { useMusic } from '#core/music/music.ts';
import { useMenuAt } from '#ui/layers/useMenuAt.ts';
import { Equaliser } from '#ui/marks/LiveSigns.tsx';
import { Tag } from '#ui/marks/Tag.tsx';
import { Avatar } from '#ui/people/Avatar.tsx';
import { getMusicLine } from '../music/musicText.ts';
import { MusicButtons } from '../music/NowPlaying.tsx';
import { MutedByYou } from '../stage/MutedByYou.tsx';
import { getSoundState, type TalkTile } from '../stage/tiles.ts';
import { useVoice } from '../stores/voice.ts';
import type { UserMenuTarget } from '../UserMenu.tsx';
import { getVoiceFace, type People } from './people.ts';
import styles from './voiceScreen.module.css';

type AppsProps = {
  channelId: string;
  tiles: readonly TalkTile[];
  people: People;
  onMenu(target: UserMenuTarget): void;
};

/** The bots in a voice channel. */
export const Apps = ({ tiles, ...rest }: AppsProps) => (
  <section className={styles.apps} aria-label="Apps">
    <h3>Apps</h3>
    {tiles.map(tile => (
      <App key={tile.id} tile={tile} {...rest} />
    ))}
  </section>
);

function App({ channelId, tile, people, onMenu }: Omit<AppsProps, 'tiles'> & { tile: TalkTile }) {
  const { userId, connectionId } = tile;
  const face = getVoiceFace(people, userId);
  // Selecting just the boolean keeps the row from rendering again on unrelated changes in the
  // voice store.
  const isSpeaking = useVoice(state => getSoundState(state, connectionId).speaking);
  // Looked up by channel, not by bot. With no entry, or an entry without a current track, the row
  // says Idle and has no music buttons.
  const music = useMusic(state => state.byChannel[channelId]);
  const menu = useMenuAt(at => onMenu({ ...at, userId, name: face.name }));
  return (
    <article {...menu}>
      <Avatar {...face} size={40} speaking={isSpeaking} />
      <div className="grow">
        <b className="heading">{face.name}</b> <Tag>BOT</Tag> <MutedByYou userId={userId} />
        {music?.current ? (
          <p data-paused={music.paused}>
            <Equaliser />
            <span className="truncate">{music.current.title}</span>
            <small className="truncate">{getMusicLine(music)}</small>
          </p>
        ) : (
          <p>
            <small>Idle</small>
          </p>
        )}
      </div>
      {music?.current && <MusicButtons channelId={channelId} paused={music.paused} />}
    </article>
  );
}
