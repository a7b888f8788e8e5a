import { type ComponentProps, useRef } from 'react';
import { Button } from '../Button.tsx';

type FileButtonProps = Omit<ComponentProps<typeof Button>, 'onClick'> & {
  /** Accessible name of the file input, for buttons whose text changes. */
  fieldLabel?: string;
  /** Same format as a file input: "image/*", ".mp3". */
  accept: string;
  multiple?: boolean;
  onPick(file: File, all: readonly File[]): void;
};

/** A button for choosing a file. Use `FilePicker` if files can also be dropped or need a preview. */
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
          currentTarget.value = ''; // Without this, choosing the same file again fires no event.
          if (files[0]) onPick(files[0], files);
        }}
      />
    </>
  );
}
