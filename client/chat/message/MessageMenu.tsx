import {
  AlarmClock,
  Bookmark,
  BookmarkX,
  Copy,
  Download,
  Flag,
  Forward,
  Hash,
  Image,
  MailOpen,
  MessagesSquare,
  Pencil,
  Pin,
  PinOff,
  Reply,
  SmilePlus,
  Trash2,
} from 'lucide-react';
import { type ComponentType, Fragment, useEffect, useEffectEvent, useState } from 'react';
import { ignoreFailure } from '#core/async.ts';
import type { Message } from '#core/messages/conversation.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { hasOwnKeyboard } from '#core/platform/hasOwnKeyboard.ts';
import { mediaUrl } from '#core/platform/origins.ts';
import { failureText } from '#core/requests/failure.ts';
import { useRights } from '#core/servers/currentServer.ts';
import { copyImageToClipboard } from '#parts/pictures/copyImage.ts';
import { Menu, MenuItem } from '#ui/layers/Menu.tsx';
import type { Anchor } from '#ui/layers/usePlacement.ts';
import { useConversation, useLook } from '../conversationContext.ts';
import { changeLastingly, tellInChat } from '../lastingChange.ts';
import { downloadMedia } from '../photo/downloadMedia.ts';
import { useSavedMessages } from '../saved/savedMessages.ts';
import type { MessageAction } from './messageMenu.ts';

// Where the browser offers no clipboard, this fails like a refusal.
const copy = (text: string) =>
  ignoreFailure(
    (async () => navigator.clipboard.writeText(text))(),
    'the browser has refused it, as one sees when pasting',
  );

const ICONS: Readonly<Record<MessageAction, ComponentType>> = {
  react: SmilePlus,
  reply: Reply,
  forward: Forward,
  thread: MessagesSquare,
  save: Bookmark,
  remind: AlarmClock,
  copyText: Copy,
  copyId: Hash,
  copyImage: Image,
  saveImage: Download,
  edit: Pencil,
  pin: Pin,
  markUnread: MailOpen,
  delete: Trash2,
  report: Flag,
};

/** What is selected in a message, when the selection begins there. */
function selectedIn({ id }: Message): string {
  const selection = getSelection();
  const begin = selection?.anchorNode;
  const row = (begin instanceof Element ? begin : begin?.parentElement)?.closest('[data-mid]');
  return row?.getAttribute('data-mid') === `${id}` ? `${selection}`.trim() : '';
}

type MessageMenuProps = {
  readonly message: Message;
  readonly isOwn: boolean;
  /** Whose message it is. */
  readonly name: string;
  readonly at: Anchor;
  onReact(): void;
  onReply(): void;
  onForward(): void;
  onEdit(): void;
  onDelete(): void;
  onClose(): void;
};

/** Everything that can be done with a message. */
export default function MessageMenu({ message, isOwn, name, at, onClose, ...on }: MessageMenuProps) {
  const conversation = useConversation();
  const { actions } = useLook();
  const rights = useRights();
  const reader = {
    isAuthor: isOwn,
    isModerator: rights?.canManageMessages ?? false,
    canPin: rights?.canPin ?? false,
  };
  const [selection] = useState(() => (actions.copiesSelection ? selectedIn(message) : ''));
  const { id, content, isPinned, attachmentUrl, attachmentName } = message;
  const picture = mediaUrl(attachmentUrl ?? '');
  const labels: Readonly<Record<MessageAction, string>> = {
    react: 'Add reaction',
    reply: 'Reply',
    forward: 'Forward',
    thread: 'Open thread',
    save: 'Save message',
    remind: 'Remind me…',
    copyText: 'Copy text',
    copyId: 'Copy message ID',
    copyImage: 'Copy image',
    saveImage: 'Save image',
    edit: 'Edit',
    pin: isPinned ? 'Unpin message' : 'Pin message',
    markUnread: 'Mark unread',
    delete: 'Delete',
    report: 'Report',
    ...actions.labels,
  };
  const run: Readonly<Record<Exclude<MessageAction, 'save'>, () => void>> = {
    react: on.onReact,
    reply: on.onReply,
    forward: on.onForward,
    thread: () => openDialog('thread', { channelId: conversation.id, root: message }),
    remind: () => openDialog('remind', { message }),
    copyText: () => copy(selection || content),
    copyId: () => copy(`${id}`),
    copyImage: () => void copyImageToClipboard(picture),
    saveImage: () => void downloadMedia(picture, attachmentName ?? ''),
    edit: on.onEdit,
    pin: () =>
      changeLastingly(conversation, {
        key: `pin ${id}`,
        done: isPinned ? 'unpinned' : 'pinned',
        otherwise: `Could not ${isPinned ? 'unpin' : 'pin'} the message.`,
        run: () => conversation.pin(id, !isPinned),
      }),
    markUnread: () => conversation.markUnread?.(id),
    delete: on.onDelete,
    report: () =>
      openDialog('report', {
        target: { kind: actions.reportKind, messageId: id, who: name },
      }),
  };
  // What it belongs to would move away under it.
  const close = useEffectEvent(onClose);
  useEffect(() => {
    const unmount = new AbortController();
    const options = { signal: unmount.signal, passive: true };
    const closeByWheel = ({ target }: WheelEvent) => {
      const menu = target instanceof Element && target.closest('[role="menu"]');
      // In a low window the menu itself scrolls.
      if (!menu || menu.scrollHeight <= menu.clientHeight) close();
    };
    window.addEventListener('wheel', closeByWheel, options);
    // On phones the window grows when the menu takes the focus and the keyboard goes.
    if (hasOwnKeyboard()) window.addEventListener('resize', () => close(), options);
    return () => unmount.abort();
  }, []);
  return (
    <Menu at={at} label="Message actions" onClose={onClose}>
      {actions.inMenu(message, reader).map(action => {
        if (action === 'save') return <SaveMenuItem key={action} messageId={id} />;
        const Icon = action === 'pin' && isPinned ? PinOff : ICONS[action];
        return (
          <Fragment key={action}>
            {actions.parted.includes(action) && <hr />}
            <MenuItem
              icon={<Icon />}
              danger={action === 'delete' || action === 'report'}
              onClick={run[action]}
            >
              {labels[action]}
            </MenuItem>
          </Fragment>
        );
      })}
    </Menu>
  );
}

/** In a message's menu: keeps the message among the saved ones, or lets go of it. */
function SaveMenuItem({ messageId }: { readonly messageId: number }) {
  const { load, toggle } = useSavedMessages.getState();
  useEffect(() => void load(), [load]);
  const isSaved = useSavedMessages(({ ids }) => ids.has(messageId));
  const conversation = useConversation();
  const otherwise = `Could not ${isSaved ? 'unsave' : 'save'} the message.`;
  const change = () =>
    toggle(messageId).catch(failure => tellInChat(conversation, failureText(failure, otherwise)));
  return (
    <MenuItem icon={isSaved ? <BookmarkX /> : <Bookmark />} onClick={change}>
      {isSaved ? 'Unsave message' : 'Save message'}
    </MenuItem>
  );
}
