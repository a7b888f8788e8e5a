import { type ReactNode, useState } from 'react';
import { lazyComponent } from '#core/lazyComponent.ts';
import type { Message } from '#core/messages/conversation.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { mediaUrl } from '#core/platform/origins.ts';
import { classes } from '#ui/classes.ts';
import { useLook } from '../../conversationContext.ts';
import { useImageContextMenu } from '../../photo/useImageContextMenu.tsx';
import styles from './attachment.module.css';
import { Picture } from './Picture.tsx';

const ChatVideoPlayer = lazyComponent(() => import('../../players/ChatVideoPlayer.tsx'));
const VoiceNotePlayer = lazyComponent(() => import('../../players/VoiceNotePlayer.tsx'));

type AttachmentProps = {
  readonly message: Message;
  readonly url: string;
};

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
  const name = message.attachmentName || 'attachment';
  const alt = message.attachmentAlt || name;
  const file = (
    <a className={styles.file} href={url} target="_blank" rel="noopener noreferrer">
      {files.label(name, message.attachmentSize)}
    </a>
  );
  if (type.startsWith('image/'))
    return <PictureButton url={url} name={name} alt={alt} type={type} file={file} />;
  if (type.startsWith('video/')) {
    return (
      <div className={classes('shot', styles.video)}>
        <ChatVideoPlayer src={url} name={name} alt={alt} />
      </div>
    );
  }
  if (type.startsWith('audio/')) {
    return (
      <div className={styles.audio}>
        <VoiceNotePlayer src={url} label={name === 'Voice message' ? name : `Audio: ${name}`} />
      </div>
    );
  }
  return file;
}

type PictureButtonProps = {
  readonly url: string;
  readonly name: string;
  readonly alt: string;
  /** Media type. */
  readonly type: string;
  /** In place of a picture that the browser cannot draw. */
  readonly file: ReactNode;
};

function PictureButton({ url, name, alt, type, file }: PictureButtonProps) {
  const { onContextMenu, menu } = useImageContextMenu();
  const [isUnknown, setUnknown] = useState(false);
  if (isUnknown) return file;
  return (
    <>
      <button
        type="button"
        className={classes('shot', styles.picture)}
        title={name}
        onClick={() => openDialog('photoViewer', { url, name })}
        onContextMenu={onContextMenu(url, name)}
      >
        <Picture url={url} alt={alt} type={type} onUnknownForm={() => setUnknown(true)} />
      </button>
      {menu}
    </>
  );
}
