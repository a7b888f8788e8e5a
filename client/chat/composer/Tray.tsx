import { X } from 'lucide-react';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Progress } from '#ui/marks/Progress.tsx';
import { formatSize } from '../message/attachment/formatSize.ts';
import { learnSize } from '../message/attachment/pictureSizes.ts';
import styles from './composer.module.css';
import type { PendingAttachment } from './tray.ts';

interface TrayProps {
  readonly items: readonly PendingAttachment[];
  readonly isBusy: boolean;
  onRemove(item: PendingAttachment): void;
}

/** The files that wait to be sent. */
export const Tray = ({ items, isBusy, onRemove }: TrayProps) => (
  <ul className={`tray ${styles.tray}`} aria-label="Attachments">
    {items.map(item => (
      <li key={item.url} className="att">
        <Thumbnail {...item} />
        {isBusy ? (
          <Progress label={`Uploading ${item.file.name}`} done={item.progress} />
        ) : (
          <IconButton label="Remove" onClick={() => onRemove(item)}>
            <X className="xs" />
          </IconButton>
        )}
        <span className="cut" title={item.file.name}>
          {item.file.name} · {formatSize(item.file.size)}
        </span>
      </li>
    ))}
  </ul>
);

function Thumbnail({ kind, url }: PendingAttachment) {
  if (kind === 'image') return <img src={url} alt="" onLoad={event => learnSize(url, event.currentTarget)} />;
  if (kind === 'video') return <video className={styles.thumbnail} src={url} muted preload="metadata" />;
  return (
    <span className={styles.thumbnail} aria-hidden="true">
      📄
    </span>
  );
}
