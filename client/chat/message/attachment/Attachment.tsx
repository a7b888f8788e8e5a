import { Image } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { TOLD_HERE_ONLY, useAction } from '#core/asking/useAction.ts';
import { fileNameInText } from '#core/format.ts';
import { lazyComponent } from '#core/lazyComponent.ts';
import type { Message } from '#core/messages/conversation.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { foreignHost, mediaUrl } from '#core/platform/origins.ts';
import { isNative } from '#core/platform/platform.ts';
import { entryAt } from '#rules/keys.ts';
import { classes } from '#ui/classes.ts';
import { useLook } from '../../conversationContext.ts';
import { downloadMedia, savedName } from '../../photo/downloadMedia.ts';
import { useImageContextMenu } from '../../photo/useImageContextMenu.tsx';
import { leaveButton } from '../leaveButton.ts';
import styles from './attachment.module.css';
import { behindName } from './behindName.ts';
import { isServed, Picture } from './Picture.tsx';

const ChatVideoPlayer = lazyComponent(() => import('../../players/ChatVideoPlayer.tsx'));
const VoiceNotePlayer = lazyComponent(() => import('../../players/VoiceNotePlayer.tsx'));

type AttachmentProps = {
  readonly message: Message;
  readonly url: string;
};

/** By the first part of the media type: what is drawn in the message, and would load with it. */
const OFFERS: Readonly<Record<string, string>> = {
  image: 'Show picture',
  video: 'Show video',
  audio: 'Play sound',
};

/**
 * What is attached to a message. What is marked as a spoiler stays covered until it is pressed, and what lies on a foreign
 * host is not asked for before.
 */
export function Attachment({ message, url }: AttachmentProps) {
  const { files } = useLook();
  const type = message.attachmentType ?? '';
  const [isCovered, setCovered] = useState(message.attachmentSpoiler && files.canBeCovered(type));
  const [isWanted, setWanted] = useState(false);
  const Card = files.cardFor(type);
  if (Card) return <Card message={message} />;
  const host = foreignHost(url);
  const offer = entryAt(OFFERS, type.split('/')[0] ?? '');
  if (host && offer && !isWanted) {
    return (
      <button
        type="button"
        className={classes(styles.file, styles.offer)}
        onClick={({ currentTarget }) => {
          leaveButton(currentTarget);
          setWanted(true);
        }}
      >
        <Image className="icon-small" aria-hidden="true" /> {offer} from {host}
      </button>
    );
  }
  const content = <Content message={message} url={mediaUrl(url)} />;
  if (!isCovered) return content;
  return (
    <div className={styles.covered}>
      <div inert>{content}</div>
      <button
        type="button"
        onClick={({ currentTarget }) => {
          leaveButton(currentTarget);
          setCovered(false);
        }}
      >
        <span>SPOILER</span>
      </button>
    </div>
  );
}

/** Media types of pictures that no browser fails at: only the line does. */
const KNOWN_TO_ALL = ['image/jpeg', 'image/png', 'image/gif', 'image/webp'];

function Content({ message, url }: AttachmentProps) {
  const { files } = useLook();
  const type = message.attachmentType ?? '';
  const name = message.attachmentName || 'attachment';
  const alt = message.attachmentAlt || name;
  const behind = behindName(name, url);
  /**
   * How often this browser has failed to show a picture or video that the server has. Once may be the line; then it is drawn
   * anew. Twice makes it a file like any other, or is a bad line, which the picture waits for.
   */
  const [failures, setFailures] = useState(0);
  const isUnknown = failures > 1;
  const most = KNOWN_TO_ALL.includes(type) ? 1 : 2;
  const onUnknownForm = () => setFailures(count => Math.min(count + 1, most));
  if (type.startsWith('image/') && !isUnknown) {
    return <PictureButton key={failures} {...{ url, name, alt, type, onUnknownForm }} />;
  }
  if (type.startsWith('video/') && !isUnknown) {
    return (
      <div className={classes('shot', styles.video)}>
        <ChatVideoPlayer
          key={failures}
          src={url}
          name={name}
          alt={alt}
          onUnplayable={async () => (await isServed(url)) && onUnknownForm()}
        />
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
  return (
    <FileLink url={url} name={name} type={type}>
      {files.label(fileNameInText(name), message.attachmentSize)}
      {behind && <small> · {behind}</small>}
    </FileLink>
  );
}

/** Media types that browsers show in a window of their own. */
const SHOWN_BY_BROWSERS = ['application/pdf', 'text/plain'];

type FileLinkProps = {
  readonly url: string;
  readonly name: string;
  /** Media type. */
  readonly type: string;
  readonly children: ReactNode;
};

/** Opens a file, or saves it under its name. */
function FileLink({ url, name, type, children }: FileLinkProps) {
  const { busy, run } = useAction();
  // Out of the phone app, the system's browser saves it.
  const isSaved = !isNative && !SHOWN_BY_BROWSERS.includes(type) && !foreignHost(url);
  // Only for a file of the page's own origin do browsers keep to the name that its link gives.
  const isOwn = URL.parse(url)?.origin === window.location.origin;
  return (
    <a
      className={styles.file}
      href={url}
      target="_blank"
      rel="noopener noreferrer"
      download={isSaved ? savedName(url, name) : undefined}
      aria-busy={busy || undefined}
      onClick={event => {
        if (!isSaved || isOwn) return;
        event.preventDefault();
        void run({ deed: TOLD_HERE_ONLY }, () => downloadMedia(url, name));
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
  /** Media type. */
  readonly type: string;
  onUnknownForm(): void;
};

function PictureButton({ url, name, alt, type, onUnknownForm }: PictureButtonProps) {
  const { onContextMenu, menu } = useImageContextMenu();
  return (
    <>
      <button
        type="button"
        className={classes('shot', styles.picture)}
        title={name}
        onClick={() => openDialog('photoViewer', { url, name })}
        onContextMenu={onContextMenu(url, name)}
      >
        <Picture url={url} alt={alt} type={type} onUnknownForm={onUnknownForm} />
      </button>
      {menu}
    </>
  );
}
