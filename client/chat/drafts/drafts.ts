import { create } from 'zustand';
import type { OutgoingAttachment } from '#contract/chat/messages.ts';
import type { ScheduledMessage } from '#contract/people/account.ts';
import type { Answered, ChatRef } from '#core/messages/conversation.ts';
import { mediaUrl } from '#core/platform/origins.ts';
import type { Fate } from '#core/requests/failure.ts';
import type { PendingAttachment } from './tray.ts';

/**
 * The state of a text that has left the field. It waits for its file or for texts before it, is on its way, or is posted
 * and not shown in the list yet. Or it has failed: the answer was lost (`unknown`), it was never sent and goes along with
 * the next one (`unsent`), or it was refused and is sent again only by a press. One that is `gone` was scheduled, and the
 * server still has to delete it.
 */
export type WordsState = 'waiting' | 'sending' | 'posted' | Fate | 'gone';

/** A text that has left the field. */
export type Words = {
  readonly id: string;
  readonly state: WordsState;
  readonly text: string;
  readonly replyTo: Answered | null;
  /** Its attachment, and the chosen file that this was made of, or is made of when it is sent again. */
  readonly attachment: OutgoingAttachment | null;
  readonly file?: PendingAttachment | undefined;
  /** The newest message before it was sent: if it was posted, it has a higher id. */
  readonly after: number;
  /** Newer messages that belong to other texts with the same words. */
  readonly notIn: readonly number[];
  /** When the server is to post it, if not at once. */
  readonly sendAt: string | null;
  /** The scheduled message that it was before. The server keeps that until the text is sent or given up. */
  readonly scheduledId?: string | undefined;
  /** Why it was not posted. */
  readonly error: string;
};

/** A message whose text is being changed. */
export type Edit = {
  readonly messageId: number;
  readonly text: string;
  /** As the message was when the change began. */
  readonly original?: string | undefined;
  /** The versions that were sent: the message may have one of them by now. */
  readonly sent?: readonly string[] | undefined;
  /** Somebody is at it: its field takes the focus. Not after Enter, nor when the conversation is opened again. */
  readonly isActive?: boolean;
  /** Counts how often one has come to it: also from the composer, its field takes the focus again. */
  readonly visit?: number;
  /** Its text is on its way to the server. */
  readonly isSaving?: boolean;
  /** Why it was not saved. */
  readonly error?: string;
  /** As in a `Draft`. */
  readonly isLineError?: boolean;
};

/** A new text for a scheduled message. It is kept when that message is posted meanwhile. */
export type Correction = Pick<ScheduledMessage, 'id' | 'content' | 'sendAt'> & { readonly text: string };

/** A form with unsaved text. */
type FormInDraft = {
  read(): string;
  forget(): void;
};

/** All unsent text of a conversation, and what was sent and is not in its list yet. */
export type Draft = {
  readonly text: string;
  readonly replyTo: Answered | null;
  /** Somebody comes with text from elsewhere, and goes on writing here. */
  readonly isTakingOver?: boolean;
  readonly files: readonly PendingAttachment[];
  /** The conversation it belongs to. Null in 3D rooms, whose chat has its own connection. */
  readonly chat: ChatRef | null;
  /** The files that are on their way, by id. Those of the tray stay in it until they are posted. */
  readonly uploads: readonly string[];
  /** Why the text or the files could not be sent. */
  readonly error: string;
  /** The error is about the lost connection, and is replaced at its return. */
  readonly isLineError?: boolean;
  /** The texts that have left the field, in their order. */
  readonly words: readonly Words[];
  readonly edit: Edit | null;
  /** Unsaved edits of other messages. */
  readonly otherEdits: readonly Edit[];
  readonly corrections: readonly Correction[];
  /** The conversation's forms, such as a new poll. */
  readonly forms: Readonly<Record<string, FormInDraft>>;
};

export const NO_DRAFT: Draft = {
  text: '',
  replyTo: null,
  files: [],
  chat: null,
  uploads: [],
  error: '',
  words: [],
  edit: null,
  otherEdits: [],
  corrections: [],
  forms: {},
};

export const hasFailed = ({ state }: Pick<Words, 'state'>): boolean =>
  state === 'unsent' || state === 'refused';

/** It may come into sight at any moment. */
export const isOnItsWay = (words: Pick<Words, 'state'>): boolean =>
  !hasFailed(words) && words.state !== 'gone';

const lines = (texts: readonly unknown[]): string => texts.filter(Boolean).join('\n').trim();

/** The unsent text that only the field shows, line by line. */
export const writtenInField = ({ text, words, corrections }: Draft): string =>
  lines([
    ...words.filter(hasFailed).map(one => one.text),
    text,
    ...corrections.map(one => one.text !== one.content && one.text),
  ]);

/** Unsent GIFs and stickers, and after a reload what was uploaded: no file of this page stands for them. */
export const mediaIn = ({ words }: Draft) =>
  words
    .filter(hasFailed)
    .flatMap(({ id, attachment, file }) =>
      attachment && !file ? { ...attachment, id, url: mediaUrl(attachment.url) } : [],
    );

/** All that the others cannot see yet, as text. */
export const writtenIn = (draft: Draft): string =>
  lines([
    writtenInField(draft),
    ...mediaIn(draft).map(({ url }) => url),
    ...[draft.edit, ...draft.otherEdits].map(one => one?.text !== one?.original && one?.text),
    ...Object.values(draft.forms).map(form => form.read()),
  ]);

/** The files that go with what is sent next. */
export const waitingIn = ({ files, uploads }: Draft): readonly PendingAttachment[] =>
  files.filter(({ id }) => !uploads.includes(id));

export const filesIn = ({ files, words }: Draft): readonly PendingAttachment[] => [
  ...words.filter(hasFailed).flatMap(({ file = [] }) => file),
  ...files,
];

/** Whether it holds anything that the others cannot see yet. */
export const isHolding = (draft: Draft): boolean => filesIn(draft).length > 0 || writtenIn(draft) !== '';

/**
 * All drafts, by conversation. They stay, and uploads go on, while another conversation is open. Files last as long as the
 * page, texts longer: see `keepDrafts`.
 */
export const useDrafts = create<Readonly<Record<string, Draft>>>()(() => ({}));

export const draftIn = (draftId: string): Draft => useDrafts.getState()[draftId] ?? NO_DRAFT;

export function changeDraft(draftId: string, change: (draft: Draft) => Draft): void {
  useDrafts.setState({ [draftId]: change(draftIn(draftId)) });
}

/** To be called before somebody can write there. A thread has a draft of its own. */
export function openDraft({ kind, id }: ChatRef, draftId = id): void {
  if (!draftIn(draftId).chat) changeDraft(draftId, draft => ({ ...draft, chat: { kind, id } }));
}

/** A listener that does something for every draft. */
export const forAllDrafts = (run: (draftId: string) => unknown) => (): void => {
  for (const draftId of Object.keys(useDrafts.getState())) run(draftId);
};

const IN_ROOM = 'room:';

/** The draft of a 3D room's chat: that of a voice channel, or of a den, which goes by its owner. */
export const roomDraftId = (roomId: string, isDen: boolean): string => `${isDen ? 'den:' : IN_ROOM}${roomId}`;

/** The conversation that a draft was written in. For a 3D room, that is its voice channel. */
export const chatIdOf = (draftId: string, { chat }: Pick<Draft, 'chat'>): string | undefined =>
  chat?.id ?? (draftId.startsWith(IN_ROOM) ? draftId.slice(IN_ROOM.length) : undefined);

/** The drafts of a conversation, of its threads and of its 3D room, by id. */
export const draftsFor = (drafts: Readonly<Record<string, Draft>>, chatId: string) =>
  Object.entries(drafts).filter(entry => chatIdOf(...entry) === chatId);
