import { FilePlus, ImagePlus, Upload, X } from 'lucide-react';
import { type DragEvent, useRef, useState } from 'react';
import { Progress } from '../../marks/Progress.tsx';
import { Button } from '../Button.tsx';
import { type FieldTexts, useFieldTexts } from '../fieldTexts.tsx';
import { IconButton } from '../IconButton.tsx';
import { isAccepted } from './acceptedFiles.ts';
import './filePicker.css';

type FilePickerProps = Omit<FieldTexts, 'label'> & {
  label: string;
  /** Button text, such as "Change Cover Image". */
  button: string;
  /** Same format as a file input: "image/*", ".mp3". Also checked for dropped files. */
  accept: string;
  onPick(file: File): void;
  /** URL of the chosen picture. */
  preview?: string;
  /** Name of the chosen file, if it isn't a picture. */
  name?: string;
  onRemove?(): void;
  /** Upload progress from 0 to 1. No other file can be chosen during an upload. */
  progress?: number;
};

/** A row for choosing a file. Files can also be dropped anywhere on it. */
export function FilePicker(props: FilePickerProps) {
  const { label, hint, error, button, accept, onPick, preview, name, onRemove, progress } = props;
  const [isRejected, setIsRejected] = useState(false);
  const texts = useFieldTexts({ hint, error: isRejected ? "This type of file can't be used here." : error });
  const input = useRef<HTMLInputElement>(null);
  // Moving onto a child element also fires a leave event, so enter and leave events are counted.
  const [dragDepth, setDragDepth] = useState(0);
  const EmptyIcon = accept.startsWith('image') ? ImagePlus : FilePlus;
  const isUploading = progress !== undefined;

  const pickFrom = (files: readonly File[]) => {
    const picked = files.find(file => isAccepted(file, accept));
    setIsRejected(files.length > 0 && !picked);
    if (picked) onPick(picked);
  };
  const handleDrop = (event: DragEvent) => {
    event.preventDefault();
    setDragDepth(0);
    if (!isUploading) pickFrom([...event.dataTransfer.files]);
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: dropping a file only repeats the button
    <div
      className="picker"
      data-over={(dragDepth > 0 && !isUploading) || undefined}
      onDragEnter={() => setDragDepth(dragDepth + 1)}
      onDragLeave={() => setDragDepth(dragDepth - 1)}
      onDragOver={event => event.preventDefault()}
      onDrop={handleDrop}
    >
      <span className="label">{label}</span>
      <div className="body">
        <div className="preview">
          {preview ? (
            <img src={preview} alt="" draggable={false} />
          ) : name ? (
            <b className="truncate">{name}</b>
          ) : (
            <EmptyIcon />
          )}
          {progress !== undefined && <Progress label={`Uploading ${name ?? label}`} done={progress} />}
          {onRemove && (preview || name) && progress === undefined && (
            <IconButton label={`Remove ${name ?? label}`} data-tip="Remove" onClick={onRemove}>
              <X className="icon-small" />
            </IconButton>
          )}
        </div>
        <div className="grow">
          {texts.below}
          <Button size="small" disabled={isUploading} onClick={() => input.current?.click()}>
            <Upload className="icon-small" />
            {button}
          </Button>
        </div>
      </div>
      <input
        {...texts.aria}
        ref={input}
        type="file"
        aria-label={label}
        hidden
        accept={accept}
        disabled={isUploading}
        onChange={event => {
          pickFrom([...(event.target.files ?? [])]);
          event.target.value = ''; // Without this, choosing the same file again fires no event.
        }}
      />
    </div>
  );
}
