/*
 * Renders the strip along the top of the room, from its name and theme to the people button and
 * the close button. The avatars in the room view drive the connection text, the faces and the
 * number. The people button opens PeopleList, and the only local state is the element that list is
 * attached to.
 */
import {
  Armchair,
  Clapperboard,
  FlameKindling,
  Gamepad2,
  House,
  type LucideIcon,
  MoonStar,
  X,
} from 'lucide-react';
import { type ReactNode, useState } from 'react';
import type { People } from '#chat/people.ts';
import type { RoomTheme } from '#contract/places/servers.ts';
import { getAvatarProps } from '#parts/avatarProps.ts';
import { getKnownTheme } from '#parts/roomThemes.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Glass, GlassButton } from '#ui/glass/Glass.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { Faces } from '#ui/people/Faces.tsx';
import { useRoomView } from '../roomView.ts';
import styles from './header.module.css';
import { MicrophoneButton } from './MicrophoneButton.tsx';
import { PeopleList } from './PeopleList.tsx';
import { ThemeControl } from './ThemeControl.tsx';

/**
 * Icon and background color for each theme. The Record type makes a new RoomTheme without an entry
 * here a type error. The color reaches the stylesheet as the custom property --c.
 */
const ROOM_ICONS: Readonly<Record<RoomTheme, readonly [Icon: LucideIcon, color: string]>> = {
  None: [Armchair, '#5b7d63'],
  Lounge: [Armchair, '#5b7d63'],
  NightLounge: [MoonStar, '#5c55a0'],
  Campfire: [FlameKindling, '#a3582f'],
  GameRoom: [Gamepad2, '#7a5bb0'],
  Cinema: [Clapperboard, '#a03c4c'],
  Den: [House, '#a9763f'],
};

/** Maximum number of avatars beside the number of people. */
const MAX_FACES = 5;
/** Recommended maximum number of people. More can still enter. */
const RECOMMENDED_MAX = 12;

type RoomHeaderProps = {
  readonly channelName: string;
  readonly theme: RoomTheme;
  /**
   * The user's own ID, which the list of people needs to tell their row from the others.
   */
  readonly userId: string;
  readonly people: People;
  /** True if the user can remove others from the room. */
  readonly isOwnDen: boolean;
  /** Shown before the list of people. */
  readonly extras?: ReactNode;
  onClose(): void;
};

export function RoomHeader(props: RoomHeaderProps) {
  const { channelName, theme, userId, people, isOwnDen, extras, onClose } = props;
  // Also stands for the connection state: the header says 'Connecting' while this is empty and
  // 'Connected' from the first avatar on.
  const avatars = useRoomView(view => view.avatars);
  // The people button while the list is open, otherwise null. One value tells both whether the
  // list is open and where to place it, so the two can't disagree. A second click on the button
  // sets it back to null.
  const [listAt, setListAt] = useState<Element | null>(null);
  // The theme can be one that this version doesn't know. Looking it up directly would then give
  // undefined, and taking it apart would throw.
  const [Icon, color] = ROOM_ICONS[getKnownTheme(theme)];
  // Duplicates are removed before the cut, so someone with several avatars takes only one of the
  // five places. For example, avatars of users A, A and B give the faces A and B, in the order of
  // their first avatar.
  const faces = [...new Set(avatars.map(avatar => avatar.userId))].slice(0, MAX_FACES);
  return (
    <header className={styles.header} data-room-header>
      <Glass className={styles.name}>
        <i style={{ '--c': color }}>
          <Icon />
        </i>
        <div>
          <h1 className="heading">
            {theme === 'Den' ? 'Den' : 'Lounge'} <small>ROOM</small>
          </h1>
          <p className="truncate">
            {channelName} · {avatars.length > 0 ? 'Connected' : 'Connecting'}
          </p>
        </div>
      </Glass>
      <ThemeControl theme={theme} />
      <span className="grow" />
      <Glass className={joinClasses(styles.close, styles.microphone)}>
        <MicrophoneButton />
      </Glass>
      {extras}
      <GlassButton
        className={styles.people}
        aria-label="Who is in this room"
        data-tip="Who is in this room"
        aria-haspopup="dialog"
        aria-expanded={listAt !== null}
        onClick={({ currentTarget }) => setListAt(listAt ? null : currentTarget)}
      >
        <Faces people={faces.map(id => ({ id, ...getAvatarProps(people.get(id)) }))} size={26} />
        <b>{avatars.length}</b> / {RECOMMENDED_MAX}
      </GlassButton>
      {listAt && (
        <PeopleList
          at={listAt}
          userId={userId}
          people={people}
          isOwnDen={isOwnDen}
          onClose={() => setListAt(null)}
        />
      )}
      <Glass className={styles.close}>
        <IconButton
          label="Close lounge"
          data-tip="Return to regular voice view (release the mouse first with Escape)"
          onClick={onClose}
        >
          <X />
        </IconButton>
      </Glass>
    </header>
  );
}
