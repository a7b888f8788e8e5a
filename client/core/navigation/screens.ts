import type { ReactNode } from 'react';
import { create } from 'zustand';
import type { OutgoingAttachment } from '#contract/chat/messages.ts';
import type { PublicUser } from '#contract/people/session.ts';
import type { ServerEvent } from '#contract/places/events.ts';
import type { Channel } from '#contract/places/servers.ts';
import type { Message, RepliedMessage } from '../messages/conversation.ts';
import type { Person } from '../people/person.ts';
import type { WatchTarget } from './watchTarget.ts';

/** Position in the window, in pixels. */
type Point = { readonly x: number; readonly y: number };

type Nothing = Readonly<Record<never, never>>;

type SettingsPage =
  | 'profile'
  | 'character'
  | 'account'
  | 'appearance'
  | 'layout'
  | 'voice'
  | 'activity'
  | 'notifications'
  | 'keybinds'
  | 'performance'
  | 'updates';

type ReportTarget =
  | { readonly kind: 'user'; readonly userId: string; readonly who: string }
  | { readonly kind: 'message' | 'dm'; readonly messageId: number; readonly who: string };

export type ForwardSource = {
  readonly content: string;
  readonly attachment: OutgoingAttachment | null;
  readonly authorName: string;
  readonly isImage?: boolean;
};

type ShareTo = (kind: 'dm' | 'channel', id: string, comment: string) => Promise<unknown>;

/**
 * Every dialog, menu and large screen that opens over the workspace, with its props. Everything else, such as the current
 * server and the user's permissions, comes from the stores.
 */
export type DialogProps = {
  readonly settings: { readonly page?: SettingsPage };

  readonly serverSettings: {
    readonly serverId: string;
    readonly page?: 'overview' | 'organize' | 'members' | 'moderation';
  };

  /** The events of the current server. `eventId` opens one of them. */
  readonly events: { readonly eventId?: string };

  /** Asks whether to end the event in a voice channel that the user leaves. Only for people who can end the event. */
  readonly leaveEvent: { readonly event: ServerEvent };

  readonly whatsNew: Nothing;

  readonly quickSwitcher: Nothing;

  readonly suggestions: Nothing;

  readonly suggestionAlerts: Point;

  /** Only for the installation's owner. */
  readonly admin: Nothing;

  readonly report: { readonly target: ReportTarget };

  readonly forward: {
    readonly source: ForwardSource;
    /** Called for each selected conversation, instead of forwarding the message there. Rejects with an error message. */
    readonly onShare?: ShareTo;
  };

  /** The replies to a channel message. */
  readonly thread: { readonly channelId: string; readonly root: RepliedMessage };

  readonly remind: { readonly message: Message };

  /** For the selected channel. */
  readonly chatTools: { readonly tab: 'threads' | 'pins' | 'search' | 'saved' };

  /** Changes a channel into a chat or a table. Only for people who can manage the channel. */
  readonly channelType: { readonly channel: Pick<Channel, 'id' | 'name'> };

  readonly photoViewer: { readonly url: string; readonly name: string };

  /** Opens next to `anchor`, or in the middle without one. On phones, it is always at the bottom. */
  readonly profileCard: { readonly person: Person; readonly anchor?: DOMRect };

  readonly memberMenu: Point & { readonly person: PublicUser };

  /** Sets how loud someone in a voice channel is on this device. */
  readonly voiceUserMenu: Point & { readonly userId: string; readonly name: string };

  readonly inviteToVoice: { readonly channelId: string; readonly channelName: string };

  readonly codeCard: {
    readonly title: string;
    readonly note: string;
    /** Null if the code could not be created. The note then contains the reason. */
    readonly code: string | null;
    onRetry(): Promise<void>;
  };

  readonly channelMenu: Point & { readonly channelId: string; readonly name: string };

  readonly serverMenu: Point & { readonly serverId: string };

  readonly prompt: { readonly kind: 'create-server' | 'join-server' | 'create-channel' };
};

/** Screens that are part of another one, which shows them with `getScreen`. */
export type SlotProps = {
  /** Friends, direct messages and the home hub. Replaces a server's columns. `userPanel` shows the user. */
  readonly home: { readonly userPanel: ReactNode };

  /** The messages of a direct conversation, at Home and next to a call. Use the conversation's id as its React key. */
  readonly directChat: {
    readonly conversationId: string;
    readonly other: PublicUser;
    /** Shown before the person's name, such as the back button on phones. */
    readonly lead?: ReactNode;
    /** Only passed next to a call. */
    onClose?(): void;
  };

  /** A field on a profile card for a message to that person. `onSent` is only called if the card is still open. */
  readonly quickMessage: { readonly person: PublicUser; onSent(): void };

  /** Replaces the messages for a voice channel. Joins the channel. */
  readonly voice: { readonly channel: Channel };

  /** The state and controls of the joined voice channel, above the user panel. */
  readonly voiceDock: Nothing;

  /** The settings page `character`. */
  readonly characterEditor: Nothing;

  /** Pages of the home view: apps and bots, games, watch. */
  readonly bots: Nothing;

  readonly games: Nothing;

  readonly watch: Nothing;

  /** The den that the user is in, their own or a friend's. Joins the den's voice channel. */
  readonly denRoom: {
    readonly ownerId: string;
    readonly ownerName: string;
    readonly userId: string;
    /** The user and their friends. */
    readonly usersById: ReadonlyMap<string, PublicUser>;
    onClose(): void;
  };

  /** Shown below a message that links to the watch library. */
  readonly watchLinkCard: { readonly target: WatchTarget };
};

export type DialogName = keyof DialogProps;

/** Dialogs that fill nearly the whole window and hide what is behind them. */
export const COVERING_DIALOGS = ['settings', 'serverSettings', 'admin', 'suggestions'] as const;

type ScreenName = DialogName | keyof SlotProps;

export type ScreenProps = SlotProps & {
  readonly [Name in DialogName]: DialogProps[Name] & { onClose(): void };
};
type View<Props> = ((props: Props) => ReactNode) & { preload?(): void };

export type Screens = { readonly [Name in ScreenName]: View<ScreenProps[Name]> };

let screens: Partial<Screens> = {};

/** The core can't import screens, so the workspace passes them in. */
export function registerScreens(provided: Screens): void {
  screens = provided;
}

const nothing = () => null;

/** Shows nothing until the workspace has loaded. */
export const getScreen = <Name extends ScreenName>(name: Name): Screens[Name] => screens[name] ?? nothing;

/** The open dialogs. The last one is on top. */
export const useOpenDialogs = create<Partial<DialogProps>>()(() => ({}));

export const isDialogCovering = (open: Partial<DialogProps>): boolean =>
  COVERING_DIALOGS.some(name => name in open);

export function closeDialog(name: DialogName): void {
  const others = Object.entries(useOpenDialogs.getState()).filter(([open]) => open !== name);
  useOpenDialogs.setState(Object.fromEntries(others), true);
}

/** Opens a dialog over whatever is open, from anywhere: `openDialog('settings', { page: 'profile' })`. */
export function openDialog<Name extends DialogName>(
  name: Name,
  ...[props]: Nothing extends DialogProps[Name] ? [props?: DialogProps[Name]] : [props: DialogProps[Name]]
): void {
  closeDialog(name);
  useOpenDialogs.setState({ [name]: props ?? {} });
}
