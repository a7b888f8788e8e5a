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
import { canVisitDens, visitOwnDen } from '#core/navigation/denVisit.ts';
import { navigateTo } from '#core/navigation/goTo.ts';
import { showInviteCode } from '#core/navigation/inviteCode.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { useServers } from '#core/servers/servers.ts';
import { useVoice } from '#voice/stores/voice.ts';
import { addFriend } from '../friends/friendsPage.ts';
import { mascotReact } from '../mascot.ts';
import { openSection } from '../sections.ts';
import { SHORTCUT_EMOTES, type ShortcutId, shortcutDisabledReason } from '../shortcuts.ts';
import styles from './shortcuts.module.css';

type Tile = {
  readonly id: ShortcutId;
  readonly label: string;
  readonly hint: string;
  readonly icon: LucideIcon;
  readonly color: string;
  /** Returns true if this device supports the shortcut. Missing if every device does. */
  readonly isAvailable?: () => boolean;
  readonly open: () => void;
};

const TILES: readonly Tile[] = [
  {
    id: 'den',
    label: 'My Room',
    hint: 'Decorate your cosy den and invite friends',
    icon: LampFloor,
    color: '#f3b45c',
    isAvailable: canVisitDens,
    open: visitOwnDen,
  },
  {
    id: 'character',
    label: '3D Character',
    hint: 'Dress up your avatar for the 3D rooms',
    icon: Shirt,
    color: '#a58bff',
    open: () => openDialog('settings', { page: 'character' }),
  },
  {
    id: 'appearance',
    label: 'Profile & Appearance',
    hint: 'Themes, colours and your look',
    icon: Palette,
    color: '#f58bb8',
    open: () => openDialog('settings', { page: 'appearance' }),
  },
  {
    id: 'settings',
    label: 'Settings',
    hint: 'Account, voice and more',
    icon: Settings,
    color: '#a3a9c4',
    open: () => openDialog('settings', { page: 'profile' }),
  },
  {
    id: 'soundboard',
    label: 'Soundboard',
    hint: 'Play sounds in your voice channel',
    icon: Drum,
    color: '#f3b45c',
    open() {
      const { serverId, channelId } = useVoice.getState();
      if (serverId && channelId) navigateTo({ type: 'channel', serverId, channelId });
    },
  },
  {
    id: 'addFriend',
    label: 'Add friend',
    hint: 'Send a request by username',
    icon: UserPlus,
    color: '#6fd39b',
    open: addFriend,
  },
  {
    id: 'server',
    label: 'Create a server',
    hint: 'Start a new hangout',
    icon: Plus,
    color: '#6fd0e0',
    open: () => openDialog('prompt', { kind: 'create-server' }),
  },
  {
    id: 'server',
    label: 'Join a server',
    hint: 'Got an invite code? Hop in',
    icon: Ticket,
    color: '#86adff',
    open: () => openDialog('prompt', { kind: 'join-server' }),
  },
  {
    id: 'bots',
    label: 'Bots',
    hint: 'Music and helpers for your servers',
    icon: Blocks,
    color: '#5fcabb',
    open: () => openSection('bots'),
  },
  {
    id: 'whatsNew',
    label: "What's New",
    hint: 'Latest features and fixes',
    icon: Gift,
    color: '#f2cf63',
    open: () => openDialog('whatsNew'),
  },
  {
    id: 'invite',
    label: 'Invite friends',
    hint: 'Create an invite code',
    icon: Mail,
    color: '#ff8f9b',
    open() {
      const { currentId } = useServers.getState();
      if (currentId) void showInviteCode(currentId);
    },
  },
  {
    id: 'notifications',
    label: 'Notifications',
    hint: 'Sounds, alerts and quiet hours',
    icon: Bell,
    color: '#ff9d5c',
    open: () => openDialog('settings', { page: 'notifications' }),
  },
  {
    id: 'keybinds',
    label: 'Keyboard shortcuts',
    hint: 'Push-to-talk, mute and more',
    icon: Keyboard,
    color: '#9a9eff',
    open: () => openDialog('settings', { page: 'keybinds' }),
  },
];

/** Buttons for common next steps. */
export default function Shortcuts() {
  const inVoice = useVoice(state => state.channelId !== null);
  const hasServer = useServers(state => state.servers.length > 0);
  const tiles = TILES.filter(({ isAvailable }) => isAvailable?.() ?? true);
  return (
    <section>
      <h2 className={`heading ${styles.title}`}>Shortcuts</h2>
      <fieldset className={styles.tiles} aria-label="Quick actions">
        {tiles.map(({ id, label, hint, icon: Icon, color, open }) => {
          const reason = shortcutDisabledReason(id, { inVoice, hasServer });
          const react = () => mascotReact(SHORTCUT_EMOTES[id]);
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
