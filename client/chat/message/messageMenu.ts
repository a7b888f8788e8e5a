import type { Message } from '#core/messages/conversation.ts';

/** What the menu of a message can offer. */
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

/** The entries of a message's menu in a channel, in their order. */
export const channelMessageActions = ({ poll }: MenuMessage, isOwn: boolean): readonly MessageAction[] =>
  offered([
    ['reply', true],
    ['forward', true],
    ['thread', true],
    ['save', true],
    ['remind', true],
    ['copyText', true],
    ['pin', true],
    ['edit', isOwn && !poll],
    ['delete', isOwn],
    ['report', !isOwn],
  ]);

/** The same in a conversation of two. */
export function directMessageActions(message: MenuMessage, isOwn: boolean): readonly MessageAction[] {
  const hasText = message.content !== '';
  const isImage = message.attachmentType?.startsWith('image/') ?? false;
  return offered([
    ['react', true],
    ['reply', true],
    ['forward', true],
    ['copyText', hasText],
    ['copyId', true],
    ['copyImage', isImage],
    ['saveImage', isImage],
    ['edit', isOwn && hasText && !message.poll],
    ['pin', true],
    ['markUnread', !isOwn],
    ['delete', isOwn],
    ['report', !isOwn],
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
