import { useState } from 'react';
import type { Message } from '#core/messages/conversation.ts';
import { mediaUrl } from '#core/origins.ts';
import { useLook } from '../../conversationContext.ts';
import styles from './attachment.module.css';
import { ShownAudio } from './ShownAudio.tsx';
import { ShownPicture } from './ShownPicture.tsx';
import { ShownVideo } from './ShownVideo.tsx';

interface AttachmentProps {
  readonly message: Message;
  readonly url: string;
}

/** What is attached to a message. What is marked as a spoiler stays covered until it is pressed. */
export function Attachment({ message, url }: AttachmentProps) {
  const { files } = useLook();
  const type = message.attachmentType ?? '';
  const [isCovered, setCovered] = useState(message.attachmentSpoiler && files.canBeCovered(type));
  const Card = files.cardFor(type);
  if (Card) return <Card message={message} />;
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
        <span>SPOILER</span>
      </button>
    </div>
  );
}

function Content({ message, url }: AttachmentProps) {
  const { files } = useLook();
  const type = message.attachmentType ?? '';
  const name = message.attachmentName ?? '';
  const alt = message.attachmentAlt ?? name;
  if (type.startsWith('image/')) return <ShownPicture url={url} name={name} alt={alt} type={type} />;
  if (type.startsWith('video/')) return <ShownVideo url={url} name={name} alt={alt} />;
  if (type.startsWith('audio/')) {
    return <ShownAudio url={url} label={name === 'Voice message' ? name : `Audio: ${name}`} />;
  }
  return (
    <a className={styles.file} href={url} target="_blank" rel="noopener noreferrer">
      {files.label(name, message.attachmentSize)}
    </a>
  );
}
