import type { DirectMessage } from '#contract/talk/direct.ts';

/** What the menu of a direct message can offer. */
export type DmMessageAction =
  | 'react'
  | 'reply'
  | 'forward'
  | 'copyText'
  | 'copyId'
  | 'copyImage'
  | 'saveImage'
  | 'edit'
  | 'pin'
  | 'markUnread'
  | 'delete'
  | 'report';

type MenuMessage = Pick<DirectMessage, 'content' | 'attachmentType'>;

/** The entries of a message's menu, in their order. */
export function messageActions(message: MenuMessage, own: boolean): readonly DmMessageAction[] {
  const hasText = message.content !== '';
  const isImage = message.attachmentType?.startsWith('image/') ?? false;
  const offered: readonly (readonly [DmMessageAction, boolean])[] = [
    ['react', true],
    ['reply', true],
    ['forward', true],
    ['copyText', hasText],
    ['copyId', true],
    ['copyImage', isImage],
    ['saveImage', isImage],
    ['edit', own && hasText],
    ['pin', true],
    ['markUnread', !own],
    ['delete', own],
    ['report', !own],
  ];
  return offered.flatMap(([action, isOffered]) => (isOffered ? [action] : []));
}

/** The message that the up-arrow key edits: the user's newest one with text. */
export function lastOwnMessage<Message extends Pick<DirectMessage, 'authorId' | 'content' | 'systemType'>>(
  messages: readonly Message[],
  userId: string,
): Message | undefined {
  return messages.findLast(
    ({ authorId, content, systemType }) => authorId === userId && content !== '' && !systemType,
  );
}

/** A nickname stands in for the name. */
export const displayNameOf = (name: string, nickname: string | null | undefined) => nickname?.trim() || name;
