import type { ReactNode } from 'react';
import { create } from 'zustand';
import type { OutgoingAttachment } from '#contract/chat/messages.ts';
import type { PublicUser } from '#contract/people/session.ts';
import type { ServerEvent } from '#contract/places/events.ts';
import type { Channel } from '#contract/places/servers.ts';
import type { Message, RepliedMessage } from '../messages/conversation.ts';
import type { Person } from '../people/person.ts';
import type { WatchTarget } from './watchTarget.ts';

/** In the window, in pixels. */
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
  | {
      readonly kind: 'message' | 'dm';
      readonly messageId: number;
      readonly who: string;
      /** Who is reported in its place once it was deleted. */
      readonly author: Pick<Person, 'id' | 'userName'>;
    };

/** What is forwarded. */
export type ForwardSource = {
  readonly content: string;
  readonly attachment: OutgoingAttachment | null;
  readonly authorName: string;
  readonly isImage?: boolean;
};

type ShareTo = (kind: 'dm' | 'channel', id: string, comment: string) => Promise<unknown>;

/**
 * Every dialog, menu and large screen that opens over the workspace, with what it is told. All else, such as the
 * current server and the user's rights, it reads from the stores.
 */
export type DialogProps = {
  /** `isForMfa`: scrolls to the second factor, down on the account's page. */
  readonly settings: { readonly page?: SettingsPage; readonly isForMfa?: boolean };

  readonly serverSettings: {
    readonly serverId: string;
    readonly page?: 'overview' | 'organize' | 'members' | 'moderation';
  };

  /** Of the current server, with one of them open. */
  readonly events: { readonly eventId?: string };

  /** Asks somebody who leaves a voice channel in which their event goes on whether it ends. */
  readonly leaveEvent: { readonly event: ServerEvent };

  readonly whatsNew: Nothing;

  readonly quickSwitcher: Nothing;

  readonly suggestions: Nothing;

  readonly suggestionAlerts: Point;

  /** For the installation's owner. */
  readonly admin: Nothing;

  readonly report: { readonly target: ReportTarget };

  readonly forward: {
    readonly source: ForwardSource;
    /** Sends something of its own to each place that was chosen, instead of the message. Fails with the text to show. */
    readonly onShare?: ShareTo;
  };

  /** The answers to a message of a channel. */
  readonly thread: { readonly channelId: string; readonly root: RepliedMessage };

  readonly remind: { readonly message: Message };

  /** Of the selected channel. */
  readonly chatTools: { readonly tab: 'threads' | 'pins' | 'search' | 'saved' };

  /** Chat or table, for those who may manage the channel. */
  readonly channelType: { readonly channel: Pick<Channel, 'id' | 'name'> };

  readonly photoViewer: { readonly url: string; readonly name: string };

  /** Beside `anchor` where there is room. */
  readonly profileCard: { readonly person: Person; readonly anchor?: DOMRect };

  readonly memberMenu: Point & { readonly person: PublicUser };

  /** Of somebody in a voice channel: how loud they are here. */
  readonly voiceUserMenu: Point & { readonly userId: string; readonly name: string };

  readonly inviteToVoice: { readonly channelId: string; readonly channelName: string };

  readonly codeCard: {
    readonly title: string;
    readonly note: string;
    readonly code: string | null;
    onRetry(): Promise<void>;
  };

  readonly channelMenu: Point & { readonly channelId: string; readonly name: string };

  readonly serverMenu: Point & { readonly serverId: string };

  readonly prompt: { readonly kind: 'create-server' | 'join-server' | 'create-channel' };
};

/** The screens that stand in another one, which shows them with `getScreen`. */
export type SlotProps = {
  /** Friends, direct messages and the home hub, in place of a server's columns. `userPanel` is the user's own chip. */
  readonly home: { readonly userPanel: ReactNode };

  /** What two people say to each other, at Home and beside their call. Its key is the conversation's id. */
  readonly directChat: {
    readonly conversationId: string;
    readonly other: PublicUser;
    /** Stands before the person's name, such as the way back on phones. */
    readonly lead?: ReactNode;
    /** Given where the conversation lies beside a call. */
    onClose?(): void;
  };

  /** On somebody's profile card: a line to them. `onSent` is called if the card is still there by then. */
  readonly quickMessage: { readonly person: PublicUser; onSent(): void };

  /** In place of the messages, for a voice channel. It joins the channel. */
  readonly voice: { readonly channel: Channel };

  /** The state of the joined voice channel and its controls, over the user's own chip. */
  readonly voiceDock: Nothing;

  /** The settings' page `character`. */
  readonly characterEditor: Nothing;

  /** The home view's pages: apps and bots, games, watch. */
  readonly bots: Nothing;

  readonly games: Nothing;

  readonly watch: Nothing;

  /** The den that the user is in, their own or a friend's. It joins the den's voice channel. */
  readonly denRoom: {
    readonly ownerId: string;
    readonly ownerName: string;
    readonly userId: string;
    /** The user's friends, and the user. */
    readonly usersById: ReadonlyMap<string, PublicUser>;
    onClose(): void;
  };

  /** Under a message: what its link into the watch library leads to. */
  readonly watchLinkCard: { readonly target: WatchTarget };
};

export type DialogName = keyof DialogProps;

/** They fill the window, or all but its edges: nobody reads what lies behind them. */
export const COVERING_DIALOGS = ['settings', 'serverSettings', 'admin', 'suggestions'] as const;

type ScreenName = DialogName | keyof SlotProps;

type ScreenProps = SlotProps & { readonly [Name in DialogName]: DialogProps[Name] & { onClose(): void } };
type View<Props> = ((props: Props) => ReactNode) & { preload?(): void };

export type Screens = { readonly [Name in ScreenName]: View<ScreenProps[Name]> };

let screens: Partial<Screens> = {};

/** The core knows no screen: the workspace hands them in. */
export function provideScreens(provided: Screens): void {
  screens = provided;
}

const nothing = () => null;

/** It shows nothing until there is a workspace. */
export const getScreen = <Name extends ScreenName>(name: Name): Screens[Name] => screens[name] ?? nothing;

/** The open dialogs, the topmost last. */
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
