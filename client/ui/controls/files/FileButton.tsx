import { type ComponentProps, useRef } from 'react';
import { Button } from '../Button.tsx';

type FileButtonProps = Omit<ComponentProps<typeof Button>, 'onClick'> & {
  /** As for a file input: "image/*", ".mp3". */
  accept: string;
  onPick(file: File): void;
};

/** A button that lets people pick one file. Where files are also dropped and shown, take `FilePicker`. */
export function FileButton({ accept, onPick, ...button }: FileButtonProps) {
  const input = useRef<HTMLInputElement>(null);
  return (
    <>
      <Button {...button} onClick={() => input.current?.click()} />
      <input
        ref={input}
        type="file"
        hidden
        accept={accept}
        onChange={({ currentTarget }) => {
          const [file] = currentTarget.files ?? [];
          currentTarget.value = ''; // Or picking the same file again would be no change.
          if (file) onPick(file);
        }}
      />
    </>
  );
}
