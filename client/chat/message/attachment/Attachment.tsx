import { type ReactNode, useState } from 'react';
import { useAction } from '#core/actions/useAction.ts';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import type { Message } from '#core/messages/conversation.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { isNative } from '#core/platform/platform.ts';
import { formatFileName } from '#core/text/format.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { useConversationAppearance } from '../../conversationContext.ts';
import { downloadMedia, getDownloadName } from '../../photo/downloadMedia.ts';
import { useImageContextMenu } from '../../photo/useImageContextMenu.tsx';
import { moveFocusToMessage } from '../moveFocusToMessage.ts';
import styles from './attachment.module.css';
import { existsOnServer, Picture } from './Picture.tsx';

const ChatVideoPlayer = lazyComponent(() => import('../../players/ChatVideoPlayer.tsx'));
const VoiceNotePlayer = lazyComponent(() => import('../../players/VoiceNotePlayer.tsx'));

type AttachmentProps = {
  readonly message: Message;
  readonly url: string;
};

/** The attachment of a message. Spoilers stay covered until they are pressed. */
export function Attachment({ message, url }: AttachmentProps) {
  const { files } = useConversationAppearance();
  const type = message.attachmentType ?? '';
  const [isCovered, setCovered] = useState(message.attachmentSpoiler && files.canBeCovered(type));
  const Card = files.getCard(type);
  if (Card) return <Card message={message} />;
  const content = <Content message={message} url={getMediaUrl(url)} />;
  if (!isCovered) return content;
  return (
    <div className={styles.covered}>
      <div inert>{content}</div>
      <button
        type="button"
        onClick={({ currentTarget }) => {
          moveFocusToMessage(currentTarget);
          setCovered(false);
        }}
      >
        <span>SPOILER</span>
      </button>
    </div>
  );
}

/** Picture types that all browsers support. If one fails, the connection is the cause. */
const SUPPORTED_BY_ALL = ['image/jpeg', 'image/png', 'image/gif', 'image/webp'];

function Content({ message, url }: AttachmentProps) {
  const { files } = useConversationAppearance();
  const type = message.attachmentType ?? '';
  const name = message.attachmentName || 'attachment';
  const alt = message.attachmentAlt || name;
  /**
   * How often the browser failed to show a picture or video that the server has. After the first failure it is loaded
   * again, because the connection may have been the cause. After the second it is shown as a file, unless all browsers
   * support its type: then it waits for a better connection.
   */
  const [failures, setFailures] = useState(0);
  const isUnsupported = failures > 1;
  const maxFailures = SUPPORTED_BY_ALL.includes(type) ? 1 : 2;
  const onUnknownFormat = () => setFailures(count => Math.min(count + 1, maxFailures));
  if (type.startsWith('image/') && !isUnsupported) {
    return <PictureButton key={failures} {...{ url, name, alt, type, onUnknownFormat }} />;
  }
  if (type.startsWith('video/') && !isUnsupported) {
    return (
      <div className={joinClasses('shot', styles.video)}>
        <ChatVideoPlayer
          key={failures}
          src={url}
          name={name}
          alt={alt}
          onUnplayable={async () => (await existsOnServer(url)) && onUnknownFormat()}
        />
      </div>
    );
  }
  const file = (
    <FileLink url={url} name={name} type={type}>
      {files.getLabel(formatFileName(name), message.attachmentSize)}
    </FileLink>
  );
  if (!type.startsWith('audio/')) return file;
  const isVoiceMessage = name === 'Voice message';
  return (
    <>
      <div className={styles.audio}>
        <VoiceNotePlayer src={url} label={isVoiceMessage ? name : `Audio: ${name}`} />
      </div>
      {!isVoiceMessage && file}
    </>
  );
}

/** Media types that browsers show in a tab. */
const SHOWN_BY_BROWSERS = ['application/pdf', 'text/plain'];

type FileLinkProps = {
  readonly url: string;
  readonly name: string;
  /** Media type, such as `image/png`. */
  readonly type: string;
  readonly children: ReactNode;
};

/** Opens a file, or saves it under its name. */
function FileLink({ url, name, type, children }: FileLinkProps) {
  const { busy, run } = useAction();
  // The phone app opens the file in the system's browser, which saves it.
  const isSaved = !isNative && !SHOWN_BY_BROWSERS.includes(type);
  // Browsers only use the name in a link for files of the page's own origin.
  const isOwn = URL.parse(url)?.origin === window.location.origin;
  return (
    <a
      className={styles.file}
      href={url}
      target="_blank"
      rel="noopener noreferrer"
      download={isSaved ? getDownloadName(url, name) : undefined}
      aria-busy={busy || undefined}
      onClick={event => {
        if (!isSaved || isOwn) return;
        event.preventDefault();
        void run({}, () => downloadMedia(url, name));
      }}
    >
      {children}
    </a>
  );
}

type PictureButtonProps = {
  readonly url: string;
  readonly name: string;
  readonly alt: string;
  /** Media type, such as `image/png`. */
  readonly type: string;
  onUnknownFormat(): void;
};

function PictureButton({ url, name, alt, type, onUnknownFormat }: PictureButtonProps) {
  const { onContextMenu, menu } = useImageContextMenu();
  return (
    <>
      <button
        type="button"
        className={joinClasses('shot', styles.picture)}
        title={name}
        onClick={() => openDialog('photoViewer', { url, name })}
        onContextMenu={onContextMenu(url, name)}
      >
        <Picture url={url} alt={alt} type={type} onUnknownFormat={onUnknownFormat} />
      </button>
      {menu}
    </>
  );
}
