import type { ComponentType, RefObject } from 'react';
import type { Poll } from '#contract/talk/messages.ts';
import { lazyComponent } from '#core/lazyComponent.ts';
import type { Message } from '#core/messages/conversation.ts';
import type { WatchTarget } from '#core/navigation/watchTarget.ts';
import type {
  AttachmentEditorProps,
  ComposerDialogProps,
  MediaPickerProps,
} from './composer/composerProps.ts';
import { ScheduledMessages } from './later/ScheduledMessages.tsx';
import type { People } from './people.ts';
import { copyImageToClipboard } from './photo/copyImage.ts';
import { downloadMedia } from './photo/downloadMedia.ts';
import { PollBlock } from './polls/PollBlock.tsx';
import { MessageReceipt, ReceiptTracker } from './receipts/ListReceipts.tsx';
import { VoiceNoteRecorder } from './recorder/VoiceNoteRecorder.tsx';
import { SaveMenuItem } from './saved/SaveMenuItem.tsx';

type Pieces = {
  /** Emoji, GIFs and stickers. Hangs above its button. */
  readonly mediaPicker: ComponentType<MediaPickerProps> | null;

  /** Makes a poll for the conversation around it. */
  readonly newPoll: ComponentType<ComposerDialogProps> | null;

  /** Asks when to send the text that is written; then empties it. */
  readonly sendLater: ComponentType<ComposerDialogProps> | null;

  /** What waits to be sent later in the conversation around it. Nothing when nothing does. */
  readonly scheduledMessages: ComponentType | null;

  /** The microphone's button. `onRecorded` fails when the recording could not be sent. */
  readonly voiceRecorder: ComponentType<{
    readonly disabled: boolean;
    onRecorded(recording: File): Promise<void>;
  }> | null;

  /** Changes the name, description and cover of a file that waits in the tray. */
  readonly attachmentEditor: ComponentType<AttachmentEditorProps> | null;

  /** Cuts a chosen picture to a shape. `outWidth` is the result's, in pixels. */
  readonly pictureCrop: ComponentType<{
    readonly file: File;
    readonly aspect: number;
    readonly outWidth: number;
    readonly round: boolean;
    readonly title?: string;
    onCancel(): void;
    onConfirm(picture: File): void;
  }> | null;

  /** The votes of a message, in its text's place. */
  readonly poll: ComponentType<{
    readonly poll: Poll;
    readonly people: People;
    readonly readerId: string;
  }> | null;

  /** What a link into the watch library leads to. */
  readonly watchLinkCard: ComponentType<{ readonly target: WatchTarget }> | null;

  /** Under the reader's newest message: who has seen it. */
  readonly readReceipt: ComponentType<{ readonly messageId: number; readonly people: People }> | null;

  /** Shows nothing itself: tells the server which rows of the list the reader has seen, and hears who has seen theirs. */
  readonly receiptTracker: ComponentType<{
    readonly list: RefObject<HTMLElement | null>;
    readonly messages: readonly Message[];
    readonly readerId: string;
    /** Rows in view count as seen even while notifications show as if the window were in the background. */
    readonly isForced: boolean;
  }> | null;

  /** In a message's menu: keeps the message among the saved ones, or lets go of it. */
  readonly saveMenuItem: ComponentType<{ readonly messageId: number }> | null;

  /** Takes pictures out of a conversation, by their whole address. Neither fails. */
  readonly pictures: {
    copy(url: string): Promise<unknown>;
    save(url: string, name: string): Promise<void>;
  } | null;
};

/**
 * What a conversation offers beside plain words and files. Null: not built yet, and whatever leads there is left out.
 * What opens on a press is loaded late, as its file's default export.
 */
export const pieces: Pieces = {
  mediaPicker: lazyComponent(() => import('./picker/MediaPicker.tsx')),

  newPoll: lazyComponent(() => import('./polls/NewPoll.tsx')),

  sendLater: lazyComponent(() => import('./later/SendLater.tsx')),

  scheduledMessages: ScheduledMessages,

  voiceRecorder: VoiceNoteRecorder,

  attachmentEditor: lazyComponent(() => import('./attachmentEditor/AttachmentEditor.tsx')),

  pictureCrop: lazyComponent(() => import('#parts/pictures/ImageCropDialog.tsx')),

  poll: PollBlock,

  watchLinkCard: null,

  readReceipt: MessageReceipt,

  receiptTracker: ReceiptTracker,

  saveMenuItem: SaveMenuItem,

  pictures: { copy: copyImageToClipboard, save: downloadMedia },
};
