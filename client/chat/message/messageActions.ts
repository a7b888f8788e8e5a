import type { Message } from '#core/messages/conversation.ts';
import { canForward } from '../forward/forwardSource.ts';

/** What the menu of a message can offer. `MessageMenu.tsx` gives each its icon, its name and what it does. */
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

/** Who looks at a message. */
export type Reader = {
  readonly isAuthor: boolean;
  /** They keep order in the channel: other people's messages can be deleted too. */
  readonly isModerator: boolean;
  readonly canPin: boolean;
};

/** The entries of a message's menu in a channel, in their order. */
export const channelMessageActions = (
  message: MenuMessage,
  { isAuthor, isModerator, canPin }: Reader,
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

/** The same in a conversation of two. */
export function directMessageActions(
  message: MenuMessage,
  { isAuthor }: Pick<Reader, 'isAuthor'>,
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

/** The message that the up-arrow key edits: the user's newest one with text. */
export const lastOwnMessage = <Written extends Pick<Message, 'authorId' | 'content' | 'systemType' | 'poll'>>(
  messages: readonly Written[],
  userId: string | undefined,
): Written | undefined =>
  messages.findLast(
    ({ authorId, content, systemType, poll }) =>
      authorId === userId && content !== '' && !systemType && !poll,
  );
