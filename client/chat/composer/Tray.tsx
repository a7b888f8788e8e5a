/*
 * Lists the files of a message with thumbnail, name and size, those being sent before those still
 * chosen. A file being sent shows its progress, while a chosen one can be removed and, depending
 * on the conversation's appearance, edited or marked as a spoiler. Changes go to the draft by
 * conversation id and file id, so the only state held here is whether an editor is open.
 */
import { Eye, Pencil, X } from 'lucide-react';
import { useState } from 'react';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { formatFileName } from '#core/text/format.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Progress } from '#ui/marks/Progress.tsx';
import { useConversation, useConversationAppearance } from '../conversationContext.ts';
import { changeFile, replaceInDraft } from '../drafts/field.ts';
import type { PendingAttachment } from '../drafts/tray.ts';
import { formatSize } from '../message/attachment/formatSize.ts';
import { saveSize } from '../message/attachment/pictureSizes.ts';
import styles from './composer.module.css';

const AttachmentEditor = lazyComponent(() => import('../attachmentEditor/AttachmentEditor.tsx'));

type TrayProps = {
  /** Files that are being sent. They can't be changed. */
  readonly uploading: readonly PendingAttachment[];
  readonly chosen: readonly PendingAttachment[];
  onRemove(item: PendingAttachment): void;
};

/**
 * Whether a file is busy is decided by identity, which works because the rows are made from the
 * very objects in the two lists. The id as key lets a row keep its state, such as an open editor,
 * when a file before it is removed.
 */
export const Tray = ({ uploading, chosen, onRemove }: TrayProps) => (
  <ul className={`tray ${styles.tray}`} aria-label="Attachments">
    {[...uploading, ...chosen].map(item => (
      <li key={item.id} className="attachment">
        <Thumbnail {...item} />
        <SpoilerMark item={item} isBusy={uploading.includes(item)} />
        {uploading.includes(item) ? (
          <Progress label={`Uploading ${item.name}`} done={item.progress} />
        ) : (
          <div className={styles.tools}>
            <FileTools item={item} />
            <IconButton label="Remove" onClick={() => onRemove(item)}>
              <X className="icon-tiny" />
            </IconButton>
          </div>
        )}
        <span className="caption" title={item.name}>
          <span className="truncate">{formatFileName(item.name)}</span> · {formatSize(item.file.size)}
        </span>
      </li>
    ))}
  </ul>
);

type SpoilerMarkProps = {
  readonly item: PendingAttachment;
  readonly isBusy: boolean;
};

/**
 * Shows that a file is marked as a spoiler. In conversations without file details, this is also the
 * button that marks a picture.
 */
function SpoilerMark({ item: { id: fileId, kind, spoiler }, isBusy }: SpoilerMarkProps) {
  const { id } = useConversation();
  const { hasFileDetails } = useConversationAppearance().writing;
  const className = `tag ${styles.covered}`;
  // Here the mark is a mere label, shown only for a spoiler. A file being sent can't be changed,
  // so it gets no button either.
  if (hasFileDetails || isBusy) return spoiler && <span className={className}>SPOILER</span>;
  return (
    kind === 'image' && (
      <button
        type="button"
        className={className}
        data-tip={spoiler ? 'Show normally' : 'Mark as spoiler'}
        aria-pressed={spoiler}
        onClick={() => changeFile(id, fileId, { spoiler: !spoiler })}
      >
        {spoiler ? 'Spoiler' : 'Mark spoiler'}
      </button>
    )
  );
}

function FileTools({ item }: { readonly item: PendingAttachment }) {
  const { id } = useConversation();
  const [isEditing, setEditing] = useState(false);
  const { url, name, kind } = item;
  // The hook is called in the condition itself, after the others, so the order of hooks is the
  // same in every render. Without file details, a chosen file has only its Remove button here.
  if (!useConversationAppearance().writing.hasFileDetails) return null;
  return (
    <>
      {kind === 'image' && (
        <IconButton label="Preview" onClick={() => openDialog('photoViewer', { url, name })}>
          <Eye className="icon-tiny" />
        </IconButton>
      )}
      <IconButton label="Modify" onClick={() => setEditing(true)}>
        <Pencil className="icon-tiny" />
      </IconButton>
      {isEditing && (
        <AttachmentEditor
          item={item}
          onSave={change => changeFile(id, item.id, change)}
          onReplace={file => replaceInDraft(id, item.id, file)}
          onClose={() => setEditing(false)}
        />
      )}
    </>
  );
}

function Thumbnail({ kind, url }: PendingAttachment) {
  // The dimensions are known only once the picture has loaded, so they are saved from the load
  // event, under the file's URL.
  if (kind === 'image') return <img src={url} alt="" onLoad={event => saveSize(url, event.currentTarget)} />;
  if (kind === 'video') return <video className={styles.thumbnail} src={url} muted preload="metadata" />;
  return (
    <span className={styles.thumbnail} aria-hidden="true">
      📄
    </span>
  );
}
