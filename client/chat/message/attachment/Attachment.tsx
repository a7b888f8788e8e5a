import { useState } from 'react';
import type { MessageBase } from '#contract/talk/messages.ts';
import { mediaUrl } from '#core/origins.ts';
import { classes } from '#ui/classes.ts';
import styles from './attachment.module.css';
import { formatSize } from './formatSize.ts';
import { Picture } from './Picture.tsx';

type AttachmentFields = Pick<
  MessageBase,
  'attachmentName' | 'attachmentType' | 'attachmentSize' | 'attachmentAlt'
>;

interface AttachmentProps {
  readonly message: AttachmentFields & Pick<MessageBase, 'attachmentSpoiler'>;
  readonly url: string;
}

/** The file of a message. One marked as a spoiler stays covered until it is pressed. */
export function Attachment({ message, url }: AttachmentProps) {
  const [isCovered, setCovered] = useState(message.attachmentSpoiler);
  const content = <Content message={message} url={mediaUrl(url)} />;
  if (!isCovered) return content;
  return (
    <div className={styles.covered}>
      <div inert>{content}</div>
      <button
        type="button"
        onClick={({ currentTarget }) => {
          // The button goes: the keyboard goes on from its message.
          if (document.activeElement === currentTarget) currentTarget.closest('article')?.focus();
          setCovered(false);
        }}
      >
        SPOILER
      </button>
    </div>
  );
}

function Content({ message, url }: { readonly message: AttachmentFields; readonly url: string }) {
  const { attachmentType: type = '', attachmentSize: size } = message;
  const name = message.attachmentName ?? '';
  const alt = message.attachmentAlt ?? name;
  if (type?.startsWith('image/')) {
    return (
      <a className={classes('shot', styles.picture)} href={url} target="_blank" rel="noopener noreferrer">
        <Picture url={url} alt={alt} />
      </a>
    );
  }
  if (type?.startsWith('video/')) {
    return (
      // biome-ignore lint/a11y/useMediaCaption: nobody writes captions for a clip sent to friends
      <video
        className={classes('shot', styles.video)}
        src={url}
        aria-label={alt}
        controls
        preload="metadata"
      />
    );
  }
  if (type?.startsWith('audio/')) {
    const label = name === 'Voice message' ? name : `Audio: ${name}`;
    return (
      <figure className={styles.audio}>
        <figcaption>{label}</figcaption>
        {/* biome-ignore lint/a11y/useMediaCaption: as above */}
        <audio src={url} aria-label={label} controls preload="metadata" />
      </figure>
    );
  }
  return (
    <a className={styles.file} href={url} target="_blank" rel="noopener noreferrer">
      📎 {name}
      {size !== null && ` · ${formatSize(size)}`}
    </a>
  );
}
