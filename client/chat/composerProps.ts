import type { KeyboardEvent, ReactNode, Ref } from 'react';
import type { People } from './people.ts';

export type ComposerHandle = {
  /** Focuses the text field, with the caret at the end. */
  focus(): void;
  addFiles(files: Iterable<File>): void;
};

export type ComposerProps = {
  readonly ref: Ref<ComposerHandle>;
  readonly people: People;
  /** Called just before something is sent. */
  onSend(): void;
};

/** An action beside the text field: a button, or a row of the attach menu if the bar is narrow. */
export type ComposerAction = {
  readonly label: string;
  readonly icon: ReactNode;
  readonly disabled: boolean;
  run(): void;
};

/** Parts of the composer that only one kind of conversation has. */
export type ComposerExtras = {
  readonly extraAction?: ComposerAction;
  /** Returns true if the key was handled. */
  onKey?(event: KeyboardEvent<HTMLTextAreaElement>): boolean;
};

/** Props of a dialog that opens from the composer. The dialog gets everything else from `ConversationContext`. */
export type ComposerDialogProps = {
  onClose(): void;
};
