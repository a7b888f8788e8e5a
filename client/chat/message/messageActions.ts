import type { Message } from '#core/messages/conversation.ts';
import type { Person } from '#core/people/person.ts';
import type { Point } from '#ui/layers/placement.ts';

/** What messages ask of the conversation around them. The object never changes, so that no row renders for its sake. */
export type MessageActions = {
  reply(message: Message): void;
  /** Null ends the edit. */
  edit(message: Message | null): void;
  jumpTo(messageId: number): void;
  remove(message: Message): unknown;
};

export type ActionBarProps = {
  readonly message: Message;
  readonly isOwn: boolean;
  readonly author: Person;
  /** Where the menu was asked for with the secondary mouse button. */
  readonly askedAt: Point | null;
  onReply(): void;
  onEdit(): void;
  onDelete(): void;
  /** The bar stays while it has a menu or picker open. */
  onPanel(isOpen: boolean): void;
  /** Something was chosen or closed. */
  onDone(): void;
};
