import type { TableCells, TableColumn, TableRow } from '#contract/chat/channelTables.ts';
import type { MessageEmbed, OutgoingAttachment, Poll } from '#contract/chat/messages.ts';
import type { ScheduledMessage } from '#contract/people/account.ts';
import type { StoredReactions } from './reactions.ts';

export type StoredConversation = {
  readonly id: string;
  /** Ids of the two people. */
  readonly people: readonly [string, string];
  readonly openedAt: string;
  backgroundUrl: string | null;
};

/** A message in a channel or a direct conversation. Messages are stored and changed the same way in both. */
export type StoredMessage = {
  readonly id: number;
  /** Id of the channel or conversation. */
  readonly chatId: string;
  readonly authorId: string;
  readonly createdAt: string;
  readonly replyToId: number | null;
  readonly forwardedFromName: string | null;
  readonly attachment: OutgoingAttachment | null;
  readonly systemType: string | null;
  readonly callDurationSeconds: number | null;
  readonly embed: MessageEmbed | null;
  content: string;
  editedAt: string | null;
  poll: Poll | null;
  isPinned: boolean;
  replyCount: number;
  readonly reactions: StoredReactions;
  /** Ids of the people who have had the message on their screen. */
  readonly seenBy: Set<string>;
};

export type StoredTableRow = Omit<TableRow, 'reactions' | 'revision' | 'cells'> & {
  revision: number;
  cells: TableCells;
  readonly reactions: StoredReactions;
};

/** Table of a text channel. While it is enabled, the channel shows it instead of messages. */
export type StoredTable = {
  enabled: boolean;
  /** Revision of the columns. 0 until someone has set them up. */
  revision: number;
  maxRows: number;
  columns: readonly TableColumn[];
  /** Oldest first. */
  readonly rows: StoredTableRow[];
};

export type StoredSchedule = { readonly authorId: string; message: ScheduledMessage };

export type StoredReminder = {
  readonly userId: string;
  readonly messageId: number;
  readonly remindAt: string;
};
