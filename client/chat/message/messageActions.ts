import type { Message } from '#core/messages/conversation.ts';
import { canForward } from '../forward/forwardSource.ts';

/** Actions that the menu of a message can offer. `MessageMenu.tsx` defines the icon, label and function of each. */
export type MessageAction =
  | 'react'
  | 'reply'
  | 'forward'
  | 'thread'
  | 'save'
  | 'remind'
  | 'copyText'
  | 'copyId'
  | 'copyImage'
  | 'saveImage'
  | 'edit'
  | 'pin'
  | 'markUnread'
  | 'delete'
  | 'report';

type MenuMessage = Pick<Message, 'content' | 'attachmentType' | 'poll'>;

const offered = (actions: readonly (readonly [MessageAction, boolean])[]) =>
  actions.flatMap(([action, isOffered]) => (isOffered ? [action] : []));

export type ReaderPermissions = {
  readonly isAuthor: boolean;
  /** True if the reader can delete other people's messages. */
  readonly isModerator: boolean;
  readonly canPin: boolean;
};

/** Returns the menu entries for a message in a channel, in order. */
export const getChannelMessageActions = (
  message: MenuMessage,
  { isAuthor, isModerator, canPin }: ReaderPermissions,
): readonly MessageAction[] =>
  offered([
    ['reply', true],
    ['forward', canForward(message)],
    ['thread', true],
    ['save', true],
    ['remind', true],
    ['copyText', message.content !== ''],
    ['pin', canPin],
    ['edit', isAuthor && !message.poll],
    ['delete', isAuthor || isModerator],
    ['report', !isAuthor],
  ]);

/** Returns the menu entries for a message in a direct conversation, in order. */
export function getDirectMessageActions(
  message: MenuMessage,
  { isAuthor }: Pick<ReaderPermissions, 'isAuthor'>,
): readonly MessageAction[] {
  const hasText = message.content !== '';
  const isImage = message.attachmentType?.startsWith('image/') ?? false;
  return offered([
    ['react', true],
    ['reply', true],
    ['forward', canForward(message)],
    ['copyText', hasText],
    ['copyId', true],
    ['copyImage', isImage],
    ['saveImage', isImage],
    ['edit', isAuthor && hasText && !message.poll],
    ['pin', true],
    ['markUnread', !isAuthor],
    ['delete', isAuthor],
    ['report', !isAuthor],
  ]);
}

/** Returns the message that the Up key edits: the user's newest one with text. */
export const lastOwnMessage = <Written extends Pick<Message, 'authorId' | 'content' | 'systemType' | 'poll'>>(
  messages: readonly Written[],
  userId: string | undefined,
): Written | undefined =>
  messages.findLast(
    ({ authorId, content, systemType, poll }) =>
      authorId === userId && content !== '' && !systemType && !poll,
  );
