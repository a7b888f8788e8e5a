/*
 * Shows the voice rooms that are in use right now, each as a themed tile with its server, some of
 * its people and a button to enter it. The list comes from the parent and has three states:
 * undefined shows a placeholder, an empty list suggests opening a server, and anything else
 * becomes tiles. Each tile compares its channel with the voice store to see if the user is already
 * inside. Each face looks up its own person and sound, so that speaking can be shown person by
 * person.
 */
import { useNavigation } from '#core/navigation/navigation.ts';
import type { LiveRoom } from '#core/servers/liveRooms.ts';
import { useServers } from '#core/servers/servers.ts';
import { HomeFace } from '#parts/HomeFace.tsx';
import { getKnownTheme, ROOM_THEME_ICONS, ROOM_THEME_LABELS } from '#parts/roomThemes.ts';
import { ServerIcon } from '#parts/ServerIcon.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { Equaliser } from '#ui/marks/LiveSigns.tsx';
import { Tag } from '#ui/marks/Tag.tsx';
import { EmptyHint } from '#ui/notices/EmptyHint.tsx';
import { useOccupantSound } from '#voice/channel/useOccupantSound.ts';
import { useVoice } from '#voice/stores/voice.ts';
import { RowsPlaceholder } from '../HomeLoadError.tsx';
import { enterVoice } from './enterVoice.ts';
import { HubCard } from './HubCard.tsx';
import { usePeople } from './hubData.ts';
import styles from './liveNow.module.css';

/**
 * People beyond this number are summed up as "+n" after the faces.
 */
const MAX_FACES = 5;
/**
 * The numbers 0 to 11, one for each repeated icon in a banner. They serve as React keys and don't
 * change, so one array is enough for all tiles.
 */
const PATTERN = Array.from({ length: 12 }, (_, place) => place);

export function LiveNow({ rooms }: { rooms: readonly LiveRoom[] | undefined }) {
  // Undefined if the user is in no server. The empty hint then appears without its button.
  const firstServer = useServers(state => state.servers[0]);
  return (
    <HubCard title="Live now" count={rooms?.length} isLive width={7}>
      {!rooms && <RowsPlaceholder rows={2} />}
      {rooms?.length === 0 && (
        <EmptyHint emoji="🌙" text="All quiet. Start a voice room and your friends will see it here.">
          {firstServer && (
            <Button onClick={() => useNavigation.getState().showServer(firstServer.id)}>
              Open {firstServer.name}
            </Button>
          )}
        </EmptyHint>
      )}
      {rooms && rooms.length > 0 && (
        <ul className={styles.rooms} data-testid="hub-live-rooms">
          {rooms.map(room => (
            <LiveRoomItem key={room.channel.id} room={room} />
          ))}
        </ul>
      )}
    </HubCard>
  );
}

function LiveRoomItem({ room }: { room: LiveRoom }) {
  const { channel, server, userIds, in3d } = room;
  // The tile's label, icons and styling attribute all use this resolved theme rather than the
  // channel's raw value, so they can't disagree.
  const roomTheme = getKnownTheme(channel.roomTheme);
  const theme = ROOM_THEME_LABELS[roomTheme];
  const icon = ROOM_THEME_ICONS[roomTheme];
  const isJoined = useVoice(({ channelId }) => channelId === channel.id);
  // Only the wording and the look of the button differ. Both cases call `enterVoice` with the
  // room.
  const verb = isJoined ? 'Open' : 'Join';
  // With 8 people this is 3 and shows "+3" after five faces. With 4 people it is -1, which is why
  // the text is only shown above 0.
  const others = userIds.length - MAX_FACES;
  return (
    <li className={styles.room} data-theme-of-room={roomTheme}>
      <div className={styles.banner} aria-hidden="true">
        <span className={styles.pattern}>
          {PATTERN.map(place => (
            <i key={place}>{icon}</i>
          ))}
        </span>
        <span className={styles.icon}>{icon}</span>
        <Equaliser />
      </div>
      <div className={styles.text}>
        <div className="row">
          <ServerIcon server={server} size={36} />
          <span className="grow">
            <b className="heading truncate">{channel.name}</b>
            <small className="truncate">{server.name}</small>
          </span>
        </div>
        <div className={styles.tags}>
          {theme && <Tag>{theme}</Tag>}
          {in3d > 0 && <Tag>{in3d} in 3D</Tag>}
          <Tag>{userIds.length} in voice</Tag>
        </div>
        <div className="row">
          <span className={`faces grow ${styles.faces}`}>
            {userIds.slice(0, MAX_FACES).map(id => (
              <Face key={id} userId={id} serverId={server.id} channelId={channel.id} />
            ))}
            {others > 0 && <small>+{others}</small>}
          </span>
          <Button
            kind={isJoined ? undefined : 'warm'}
            aria-label={`${verb} ${channel.name}`}
            onClick={() => enterVoice(room)}
          >
            {verb}
          </Button>
        </div>
      </div>
    </li>
  );
}

type FaceProps = {
  userId: string;
  serverId: string;
  channelId: string;
};

/**
 * A component of its own because it calls hooks for one person, which isn't possible inside the
 * loop over a list that changes its length.
 */
function Face({ userId, serverId, channelId }: FaceProps) {
  // `usePeople` returns a lookup function. The server's id goes along with the user's, as people
  // in a room needn't be friends.
  const person = usePeople()(userId, serverId);
  const { speaking } = useOccupantSound(channelId, userId);
  return <HomeFace person={person} size={30} speaking={speaking} />;
}
