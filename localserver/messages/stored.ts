import type { TableCells, TableColumn, TableRow } from '#contract/chat/channelTables.ts';
import type { MessageEmbed, OutgoingAttachment, Poll } from '#contract/chat/messages.ts';
import type { ScheduledMessage } from '#contract/people/account.ts';
import type { StoredReactions } from './reactions.ts';

export type StoredConversation = {
  readonly id: string;
  /** The ids of both. */
  readonly people: readonly [string, string];
  readonly openedAt: string;
  backgroundUrl: string | null;
};

/** A message of a channel or of a direct conversation. Both keep and change their messages the same way. */
export type StoredMessage = {
  readonly id: number;
  /** The channel or conversation it stands in. */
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
  /** Who had it on screen. */
  readonly seenBy: Set<string>;
};

export type StoredTableRow = Omit<TableRow, 'reactions' | 'revision' | 'cells'> & {
  revision: number;
  cells: TableCells;
  readonly reactions: StoredReactions;
};

/** What a text channel shows in place of its messages while the table is enabled. */
export type StoredTable = {
  enabled: boolean;
  /** Of the columns; 0 while nobody has chosen any. */
  revision: number;
  maxRows: number;
  columns: readonly TableColumn[];
  /** The oldest first. */
  readonly rows: StoredTableRow[];
};

export type StoredSchedule = { readonly authorId: string; message: ScheduledMessage };

export type StoredReminder = {
  readonly userId: string;
  readonly messageId: number;
  readonly remindAt: string;
};
