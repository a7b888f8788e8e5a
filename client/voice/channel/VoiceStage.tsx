/*
 * Draws the joined voice channel: people as a grid or as one large tile with a row below, bots in
 * a list of their own, then the controls and the user menu. The talk tiles are split by the people
 * map, and the picked tile decides between grid and large view. The picked tile and the open menu
 * belong to the stage, so tiles and rows report presses upwards and keep no copy. A request to
 * watch someone, left in the voice store by another part of the app, ends in the same pick
 * function as a press.
 */
import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import type { Channel } from '#contract/places/servers.ts';
import { usePreferredTalk } from '../callFocus.ts';
import { TalkControls } from '../controls/TalkControls.tsx';
import { useTalkKeys } from '../controls/useTalkKeys.ts';
import { SoundboardButton } from '../soundboard/SoundboardButton.tsx';
import { OthersToggle } from '../stage/OthersToggle.tsx';
import { StopWatchingButton } from '../stage/StopWatchingButton.tsx';
import { TileGrid } from '../stage/TileGrid.tsx';
import type { TalkTile } from '../stage/tiles.ts';
import { usePickedTile, useTalkTiles } from '../stage/useTalkTiles.ts';
import { setWatching } from '../stage/watching.ts';
import { useVoice } from '../stores/voice.ts';
import { UserMenu, type UserMenuTarget } from '../UserMenu.tsx';
import { Apps } from './Apps.tsx';
import { InviteButton } from './InviteButton.tsx';
import { requestLeaveVoice } from './leaveVoice.ts';
import { type People, useVoicePeople } from './people.ts';
import VoiceSignal from './VoiceSignal.tsx';
import { VoiceTile } from './VoiceTile.tsx';
import styles from './voiceScreen.module.css';

type VoiceStageProps = {
  channel: Channel;
  serverId: string | null;
  isPhone: boolean;
  onReason(text: string): void;
  onEscape?(): void;
  /** Shown at the end of the controls, except on phones. */
  end: ReactNode;
};

/** Everyone in the joined voice channel, with the controls. */
export function VoiceStage({ channel, serverId, isPhone, onReason, onEscape, end }: VoiceStageProps) {
  const tiles = useTalkTiles('voice');
  const people = useVoicePeople(serverId);
  // Someone missing from the people map, for example while members are still loading, counts as a
  // person and gets a normal tile.
  const isApp = ({ userId }: TalkTile) => people.get(userId)?.isBot ?? false;
  const apps = tiles.filter(isApp);
  // Without bots the tiles are passed on as the same array, which spares a copy and keeps its
  // identity for the effect that watches it.
  const persons = apps.length > 0 ? tiles.filter(tile => !isApp(tile)) : tiles;
  // Picking works on the people's tiles alone, so a bot's tile can't become the large one.
  const [focused, pick] = usePickedTile('voice', persons);
  const [menu, setMenu] = useState<UserMenuTarget | null>(null);
  useWatchRequest(channel.id, persons, pick);

  // Escape is bound just while the parent supplies a handler, which it does when the channel is
  // enlarged within the window. Otherwise undefined is passed and the key is left alone.
  useTalkKeys('voice', onEscape && { Escape: onEscape });
  usePreferredTalk('voice');

  return (
    <>
      {focused ? (
        <Focused tiles={persons} focused={focused} people={people} onPick={pick} onMenu={setMenu} />
      ) : (
        <TileGrid count={persons.length} isEven>
          {persons.map(tile => (
            <VoiceTile
              key={tile.id}
              tile={tile}
              people={people}
              onPress={() => pick(tile)}
              // On a phone, a shared screen is too small to read in the grid.
              onWatch={isPhone ? () => pick(tile) : undefined}
              onMenu={setMenu}
            />
          ))}
        </TileGrid>
      )}
      {apps.length > 0 && <Apps channelId={channel.id} tiles={apps} people={people} onMenu={setMenu} />}
      <TalkControls
        talkKind="voice"
        label="Voice controls"
        isPhone={isPhone}
        signal={<VoiceSignal onlyReported />}
        before={<SoundboardButton />}
        after={
          <>
            <InviteButton channel={channel} />
            <StopWatchingButton talkKind="voice" focused={focused} onUnfocus={() => pick(null)} />
          </>
        }
        end={end}
        leaveLabel="Disconnect"
        onLeave={requestLeaveVoice}
        onReason={onReason}
      />
      {menu && <UserMenu talkKind="voice" target={menu} onClose={() => setMenu(null)} />}
    </>
  );
}

/** When another part of the app asks for someone's shared screen, shows it as soon as it is available. */
function useWatchRequest(channelId: string, tiles: readonly TalkTile[], pick: (tile: TalkTile) => void) {
  const request = useVoice(state => state.watchRequest);
  // An effect event, so a new pick function on a later render doesn't run the effect again.
  const follow = useEffectEvent((tile: TalkTile) => {
    // A screen that isn't being watched yet has to be turned on first, or picking it would enlarge
    // a tile without its stream.
    if (tile.awaitsWatching) setWatching('voice', tile, true);
    pick(tile);
    // The tiles can change often. If the request stayed, the next change would pick this tile
    // again, even after the user had closed it.
    useVoice.getState().clearWatchRequest();
  });
  useEffect(() => {
    // This also covers the case without a request, since undefined never equals a channel id. A
    // request for another channel is left in the store for that channel.
    if (request?.channelId !== channelId) return;
    // The kind must match too, because the same person may also have a camera tile. If the screen
    // isn't there yet, the request stays and the search runs again when the tiles change.
    const tile = tiles.find(({ userId, kind }) => userId === request.userId && kind === 'screen');
    if (tile) follow(tile);
  }, [request, channelId, tiles]);
}

type FocusedProps = {
  tiles: readonly TalkTile[];
  focused: TalkTile;
  people: People;
  onPick(tile: TalkTile | null): void;
  onMenu(target: UserMenuTarget): void;
};

/** One large tile, with the others in a row below it. */
function Focused({ tiles, focused, people, onPick, onMenu }: FocusedProps) {
  // Kept while the user moves from one large tile to another, but lost on return to the grid,
  // because this component is then removed. The row is shown again next time.
  const [isRowHidden, setIsRowHidden] = useState(false);
  // Compares by reference, so the focused tile must be an object from this same list. An equal
  // copy would appear both large and in the row.
  const others = tiles.filter(tile => tile !== focused);
  // With a single tile this is 0, and both the toggle and the row are left out.
  const count = others.length;
  return (
    <>
      <div className={styles.spot}>
        <div>
          <VoiceTile
            key={focused.id}
            tile={focused}
            people={people}
            isLarge
            onPress={() => onPick(null)}
            onMenu={onMenu}
          />
          {count > 0 && (
            <OthersToggle
              className={styles.hide}
              count={count}
              isHidden={isRowHidden}
              onToggle={() => setIsRowHidden(!isRowHidden)}
            />
          )}
        </div>
      </div>
      {!isRowHidden && count > 0 && (
        <div className={`scroll ${styles.others}`}>
          {others.map(tile => (
            <VoiceTile
              key={tile.id}
              tile={tile}
              people={people}
              onPress={() => onPick(tile)}
              // A shared screen is too small to read in this row.
              onWatch={() => onPick(tile)}
              onMenu={onMenu}
            />
          ))}
        </div>
      )}
    </>
  );
}
