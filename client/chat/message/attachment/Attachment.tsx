import { useState } from 'react';
import type { MessageBase } from '#contract/talk/messages.ts';
import { mediaUrl } from '#core/origins.ts';
import styles from './attachment.module.css';
import { formatSize } from './formatSize.ts';
import { ShownAudio } from './ShownAudio.tsx';
import { ShownPicture } from './ShownPicture.tsx';
import { ShownVideo } from './ShownVideo.tsx';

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
  if (type?.startsWith('image/')) return <ShownPicture url={url} name={name} alt={alt} type={type} />;
  if (type?.startsWith('video/')) return <ShownVideo url={url} name={name} alt={alt} />;
  if (type?.startsWith('audio/')) {
    return <ShownAudio url={url} label={name === 'Voice message' ? name : `Audio: ${name}`} />;
  }
  return (
    <a className={styles.file} href={url} target="_blank" rel="noopener noreferrer">
      📎 {name}
      {size !== null && ` · ${formatSize(size)}`}
    </a>
  );
}
