import type { KeyboardEvent, ReactNode, Ref } from 'react';
import type { People } from './people.ts';

export type ComposerHandle = {
  /** Puts the caret at the end of the text. */
  focus(): void;
  addFiles(files: Iterable<File>): void;
};

export type ComposerProps = {
  readonly ref: Ref<ComposerHandle>;
  readonly people: People;
  /** Something is about to be sent. */
  onSend(): void;
};

/** A step beside the text: a button, or a row of the attach menu where the bar is narrow. */
export type ComposerStep = {
  readonly label: string;
  readonly icon: ReactNode;
  readonly disabled: boolean;
  run(): void;
};

/** What one kind of conversation has beyond the others. */
export type ComposerExtras = {
  readonly step?: ComposerStep;
  /** Gives whether the key was taken. */
  onKey?(event: KeyboardEvent<HTMLTextAreaElement>): boolean;
};

/** A dialog that opens from the composer. The conversation around it says the rest. */
export type ComposerDialogProps = {
  onClose(): void;
};
