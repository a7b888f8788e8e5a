/*
 * Shows a grid of shortcut tiles that open dialogs, sections and places in the app. The tiles are
 * described in one constant table, and the component only filters and draws them. A tile that the
 * device doesn't support is left out, while one that lacks a voice channel or a server stays
 * visible and gives the reason in place of its hint. Pointing at a tile or focusing it makes the
 * mascot react. To add a shortcut, a new entry in the table is enough unless it needs a new kind
 * of condition.
 */
import {
  Bell,
  Blocks,
  Drum,
  Gift,
  Keyboard,
  LampFloor,
  type LucideIcon,
  Mail,
  Palette,
  Plus,
  Settings,
  Shirt,
  Ticket,
  UserPlus,
} from 'lucide-react';
import type { EmoteId } from '#contract/loungeHub.ts';
import { canVisitDens, visitOwnDen } from '#core/navigation/denVisit.ts';
import { navigateTo } from '#core/navigation/goTo.ts';
import { showInviteCode } from '#core/navigation/inviteCode.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { useServers } from '#core/servers/servers.ts';
import { useVoice } from '#voice/stores/voice.ts';
import { addFriend } from '../friends/friendsPage.ts';
import { mascotReact } from '../mascot.ts';
import { openSection } from '../sections.ts';
import styles from './shortcuts.module.css';

/**
 * `isAvailable` and `needs` differ in effect: the first removes the tile, the second keeps it but
 * takes away its click.
 */
type Tile = {
  /**
   * Has to be unique, because it is also the React key and the source of the test id.
   */
  readonly label: string;
  readonly hint: string;
  readonly icon: LucideIcon;
  readonly color: string;
  /** The mascot's reaction when the pointer hovers over the shortcut. */
  readonly emote: EmoteId;
  /** The shortcut is disabled until the user has joined a voice channel or a server. */
  readonly needs?: 'voice' | 'server';
  /** Returns true if this device supports the shortcut. Missing if every device does. */
  readonly isAvailable?: () => boolean;
  readonly open: () => void;
};

/**
 * The tiles appear in this order. Changing a label changes its test id as well: "What's New"
 * becomes `hub-tile-what-s-new`, and "Profile & Appearance" becomes `hub-tile-profile-appearance`.
 */
const TILES: readonly Tile[] = [
  {
    label: 'My Room',
    hint: 'Decorate your cosy den and invite friends',
    icon: LampFloor,
    color: '#f3b45c',
    emote: 'wave',
    isAvailable: canVisitDens,
    open: visitOwnDen,
  },
  {
    label: '3D Character',
    hint: 'Dress up your avatar for the 3D rooms',
    icon: Shirt,
    color: '#a58bff',
    emote: 'spin',
    open: () => openDialog('settings', { page: 'character' }),
  },
  {
    label: 'Profile & Appearance',
    hint: 'Themes, colours and your look',
    icon: Palette,
    color: '#f58bb8',
    emote: 'cheer',
    open: () => openDialog('settings', { page: 'appearance' }),
  },
  {
    label: 'Settings',
    hint: 'Account, voice and more',
    icon: Settings,
    color: '#a3a9c4',
    emote: 'no',
    open: () => openDialog('settings', { page: 'profile' }),
  },
  {
    label: 'Soundboard',
    hint: 'Play sounds in your voice channel',
    icon: Drum,
    color: '#f3b45c',
    emote: 'dance',
    needs: 'voice',
    // Reads the ids at the moment of the click, because this table is built once, outside of any
    // component. It navigates only if both are set.
    open() {
      const { serverId, channelId } = useVoice.getState();
      if (serverId && channelId) navigateTo({ type: 'channel', serverId, channelId });
    },
  },
  {
    label: 'Add friend',
    hint: 'Send a request by username',
    icon: UserPlus,
    color: '#6fd39b',
    emote: 'wave',
    open: addFriend,
  },
  {
    label: 'Create a server',
    hint: 'Start a new hangout',
    icon: Plus,
    color: '#6fd0e0',
    emote: 'jump',
    open: () => openDialog('prompt', { kind: 'create-server' }),
  },
  {
    label: 'Join a server',
    hint: 'Got an invite code? Hop in',
    icon: Ticket,
    color: '#86adff',
    emote: 'jump',
    open: () => openDialog('prompt', { kind: 'join-server' }),
  },
  {
    label: 'Bots',
    hint: 'Music and helpers for your servers',
    icon: Blocks,
    color: '#5fcabb',
    emote: 'yes',
    open: () => openSection('bots'),
  },
  {
    label: "What's New",
    hint: 'Latest features and fixes',
    icon: Gift,
    color: '#f2cf63',
    emote: 'cheer',
    open: () => openDialog('whatsNew'),
  },
  {
    label: 'Invite friends',
    hint: 'Create an invite code',
    icon: Mail,
    color: '#ff8f9b',
    emote: 'wave',
    needs: 'server',
    // Takes the server that is current at the click. `void` marks that the result isn't waited
    // for.
    open() {
      const { currentId } = useServers.getState();
      if (currentId) void showInviteCode(currentId);
    },
  },
  {
    label: 'Notifications',
    hint: 'Sounds, alerts and quiet hours',
    icon: Bell,
    color: '#ff9d5c',
    emote: 'yes',
    open: () => openDialog('settings', { page: 'notifications' }),
  },
  {
    label: 'Keyboard shortcuts',
    hint: 'Push-to-talk, mute and more',
    icon: Keyboard,
    color: '#9a9eff',
    emote: 'crouch',
    open: () => openDialog('settings', { page: 'keybinds' }),
  },
];

export default function Shortcuts() {
  const inVoice = useVoice(state => state.channelId !== null);
  const hasServer = useServers(state => state.servers.length > 0);
  // One entry for each value of `needs`. Null means that the condition is met, and a text both
  // disables the tile and explains why.
  const reasons = {
    voice: inVoice ? null : 'Join a voice channel first',
    server: hasServer ? null : 'Create or join a server first',
  };
  // Runs in each render instead of once with the table. A tile without `isAvailable` gives
  // undefined here, which `??` turns into true, while a false answer stays false.
  const tiles = TILES.filter(({ isAvailable }) => isAvailable?.() ?? true);
  return (
    <section>
      <h2 className={`heading ${styles.title}`}>Shortcuts</h2>
      <fieldset className={styles.tiles} aria-label="Quick actions">
        {tiles.map(({ label, hint, icon: Icon, color, emote, needs, open }) => {
          // Null for a tile that can be used. Otherwise the button gets `aria-disabled` and no
          // click handler, but not the `disabled` attribute, so the keyboard can still reach it
          // and a screen reader can read the reason.
          const reason = needs ? reasons[needs] : null;
          // Used for both pointer and focus, so that keyboard users see the mascot's reaction,
          // too. It also runs for tiles that are disabled.
          const react = () => mascotReact(emote);
          return (
            <button
              key={label}
              type="button"
              className={styles.tile}
              style={{ '--tile-color': color }}
              data-testid={`hub-tile-${label.toLowerCase().replace(/[^a-z0-9]+/g, '-')}`}
              aria-label={`${label}: ${reason ?? hint}`}
              aria-disabled={reason !== null || undefined}
              onPointerEnter={react}
              onFocus={react}
              onClick={reason === null ? open : undefined}
            >
              <span className={styles.icon}>
                <Icon className="icon-large" />
              </span>
              <span className="grow">
                <b>{label}</b>
                <small>{reason ?? hint}</small>
              </span>
            </button>
          );
        })}
      </fieldset>
    </section>
  );
}
