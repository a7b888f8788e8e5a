/*
 * Builds the menu of things to do with one message. The conversation's appearance decides which
 * actions are offered and in what order, based on the message and the reader's rights, and a table
 * maps each action to its icon, label and handler. Some handlers come from the action bar, while
 * others, such as saving, pinning and copying, are defined here. The menu also closes itself when
 * scrolling or resizing could separate it from its message.
 */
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
import { type ComponentType, Fragment, type MouseEvent, useEffect, useEffectEvent, useState } from 'react';
import { ignoreFailure } from '#core/async.ts';
import type { Message } from '#core/messages/conversation.ts';
import { openDialog } from '#core/navigation/screens.ts';
import type { Person } from '#core/people/person.ts';
import { hasOwnKeyboard } from '#core/platform/hasOwnKeyboard.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { usePermissions } from '#core/servers/currentServer.ts';
import { copyImageToClipboard } from '#parts/pictures/copyImage.ts';
import { Menu, MenuItem } from '#ui/layers/Menu.tsx';
import type { Anchor } from '#ui/layers/usePlacement.ts';
import { runMessageAction, showChatFailure, showChatNotice } from '../chatNotices.ts';
import { useConversation, useConversationAppearance } from '../conversationContext.ts';
import { downloadMedia } from '../photo/downloadMedia.ts';
import { useSavedMessages } from '../saved/savedMessages.ts';
import type { MessageAction } from './messageActions.ts';

// If `navigator.clipboard` is missing, the inner async function rejects instead of throwing.
const copy = (text: string) =>
  ignoreFailure(
    (async () => navigator.clipboard.writeText(text))(),
    'the browser refused, which the user notices when pasting',
  );

/** Returns the selected text if the selection starts in this message. */
function getSelectedText({ id }: Message): string {
  const selection = getSelection();
  // The anchor is where the user began to select, even if they dragged upwards. It is usually a
  // text node, which has no `closest`, so the search starts from its parent.
  const begin = selection?.anchorNode;
  const row = (begin instanceof Element ? begin : begin?.parentElement)?.closest('[data-mid]');
  // Without a selection or a row, the attribute is undefined and matches no id. A selection that
  // runs on into the next message is returned whole.
  return row?.getAttribute('data-mid') === `${id}` ? `${selection}`.trim() : '';
}

type MessageMenuProps = {
  readonly message: Message;
  readonly isOwn: boolean;
  readonly author: Person;
  /**
   * The button that was pressed, or the point of a right-click.
   */
  readonly at: Anchor;
  /**
   * Takes the event, because the action bar stops its propagation to replace the menu with the
   * picker.
   */
  onReact(event: MouseEvent): void;
  onReply(): void;
  onForward(): void;
  onEdit(): void;
  onDelete(): void;
  onClose(): void;
};

export default function MessageMenu({ message, isOwn, author, at, onClose, ...on }: MessageMenuProps) {
  const conversation = useConversation();
  const { actions } = useConversationAppearance();
  const rights = usePermissions();
  // Rights that are missing count as not granted.
  const reader = {
    isAuthor: isOwn,
    isModerator: rights?.canManageMessages ?? false,
    canPin: rights?.canPin ?? false,
  };
  // Read once, when the menu mounts, because using the menu can change the selection. An empty
  // result makes "Copy text" fall back to the whole content.
  const [selection] = useState(() => (actions.copiesSelection ? getSelectedText(message) : ''));
  const { id, content, isPinned, attachmentUrl, attachmentName } = message;
  const picture = getMediaUrl(attachmentUrl ?? '');
  const offered = actions.getMenuActions(message, reader);
  const canSave = offered.includes('save');
  useEffect(() => {
    // The label depends on the saved ids, so they are loaded as soon as the menu offers to save.
    if (canSave) void useSavedMessages.getState().load();
  }, [canSave]);
  const isSaved = useSavedMessages(({ ids }) => ids.has(id));
  // `isSaved` keeps the value from the render in which the user clicked. The notices therefore
  // describe the change that was asked for, even if the store has been updated by then.
  const save = () => {
    const errorText = isSaved ? 'Could not remove the message from Saved.' : 'Could not save the message.';
    useSavedMessages
      .getState()
      .setSaved(id, !isSaved)
      .then(
        () => showChatNotice(conversation, isSaved ? 'Message removed from Saved' : 'Message saved ✓'),
        failure => showChatFailure(conversation, errorText, failure),
      );
  };
  // Pinning and unpinning share one key per message, because they are two directions of the same
  // action.
  const pin = () =>
    runMessageAction(conversation, {
      key: `pin ${id}`,
      errorText: isPinned ? 'Could not unpin the message.' : 'Could not pin the message.',
      run: () => conversation.pin(id, !isPinned),
    });
  const report = () =>
    openDialog('report', {
      target: { kind: actions.reportKind, messageId: id, who: author.displayName },
    });
  /** All possible entries: icon, label and action. */
  const entries: Readonly<
    Record<MessageAction, readonly [ComponentType, string, (event: MouseEvent) => unknown]>
  > = {
    react: [SmilePlus, 'Add reaction', on.onReact],
    reply: [Reply, 'Reply', on.onReply],
    forward: [Forward, 'Forward', on.onForward],
    thread: [
      MessagesSquare,
      'Open thread',
      () => openDialog('thread', { channelId: conversation.id, root: message }),
    ],
    save: isSaved ? [BookmarkX, 'Unsave message', save] : [Bookmark, 'Save message', save],
    remind: [AlarmClock, 'Remind me…', () => openDialog('remind', { message })],
    copyText: [Copy, 'Copy text', () => copy(selection || content)],
    copyId: [Hash, 'Copy message ID', () => copy(`${id}`)],
    copyImage: [Image, 'Copy image', () => copyImageToClipboard(picture)],
    saveImage: [Download, 'Save image', () => downloadMedia(picture, attachmentName ?? '')],
    edit: [Pencil, 'Edit', on.onEdit],
    pin: isPinned ? [PinOff, 'Unpin message', pin] : [Pin, 'Pin message', pin],
    markUnread: [MailOpen, 'Mark unread', () => conversation.markUnread?.(id)],
    delete: [Trash2, 'Delete', on.onDelete],
    report: [Flag, 'Report', report],
  };
  // Closes the menu when its message could move away from it.
  const close = useEffectEvent(onClose);
  // The empty dependency list adds the listeners once per mount. `close` is an effect event, so it
  // still calls the latest `onClose`.
  useEffect(() => {
    const unmount = new AbortController();
    const options = { signal: unmount.signal, passive: true };
    const closeByWheel = ({ target }: WheelEvent) => {
      const menu = target instanceof Element && target.closest('[role="menu"]');
      // Keep a menu open that can scroll, as in a short window.
      if (!menu || menu.scrollHeight <= menu.clientHeight) close();
    };
    // A wheel turn outside a menu closes this one. Inside, it depends on the height: 400 pixels of
    // entries in a 300 pixel menu can scroll, so it stays open, but 300 in 300 closes it.
    window.addEventListener('wheel', closeByWheel, options);
    // Don't listen on phones: opening the menu closes the keyboard, and that resizes the window.
    if (hasOwnKeyboard()) window.addEventListener('resize', () => close(), options);
    // Removes both listeners, since they share the signal.
    return () => unmount.abort();
  }, []);
  return (
    <Menu at={at} label="Message actions" onClose={onClose}>
      {offered.map(action => {
        // A label from the conversation's appearance takes precedence over the usual name. The
        // entry supplies the icon and the handler in either case.
        const [Icon, usualName, run] = entries[action];
        return (
          <Fragment key={action}>
            {actions.separated.includes(action) && <hr />}
            <MenuItem icon={<Icon />} danger={action === 'delete' || action === 'report'} onClick={run}>
              {actions.labels[action] ?? usualName}
            </MenuItem>
          </Fragment>
        );
      })}
    </Menu>
  );
}
