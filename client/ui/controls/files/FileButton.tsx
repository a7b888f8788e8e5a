import { type ComponentProps, useRef } from 'react';
import { Button } from '../Button.tsx';

type FileButtonProps = Omit<ComponentProps<typeof Button>, 'onClick'> & {
  /** Names what is picked, where the button's own words change. */
  fieldLabel?: string;
  /** As for a file input: "image/*", ".mp3". */
  accept: string;
  /** Lets people pick several at once. */
  multiple?: boolean;
  onPick(file: File, all: readonly File[]): void;
};

/** A button that lets people pick a file. Where files are also dropped and shown, take `FilePicker`. */
export function FileButton({ fieldLabel, accept, multiple, onPick, ...button }: FileButtonProps) {
  const input = useRef<HTMLInputElement>(null);
  return (
    <>
      <Button {...button} onClick={() => input.current?.click()} />
      <input
        ref={input}
        type="file"
        hidden
        aria-label={fieldLabel}
        accept={accept}
        multiple={multiple}
        disabled={button.disabled}
        onChange={({ currentTarget }) => {
          const files = [...(currentTarget.files ?? [])];
          currentTarget.value = ''; // Or picking the same file again would be no change.
          if (files[0]) onPick(files[0], files);
        }}
      />
    </>
  );
}
