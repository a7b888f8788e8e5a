import { Copy, Ellipsis, Pencil, Pin, PinOff, Reply, SmilePlus, Trash2 } from 'lucide-react';
import { type MouseEvent, useEffect, useEffectEvent, useState } from 'react';
import { flushSync } from 'react-dom';
import { ignoreFailure } from '#core/async.ts';
import { lazyComponent } from '#core/lazyComponent.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Menu, MenuItem } from '#ui/layers/Menu.tsx';
import { useConversation } from '../conversationContext.ts';
import { QUICK_REACTIONS } from '../reactions/quickReactions.ts';
import { toggleReaction } from '../reactions/toggleReaction.ts';
import styles from './actionBar.module.css';
import type { ActionBarProps } from './messageActions.ts';

const ReactionPicker = lazyComponent(() => import('#parts/ReactionPicker.tsx'));

// Where the browser offers no clipboard, this fails like a refusal.
const copy = async (text: string) => navigator.clipboard.writeText(text);

type Panel = { readonly kind: 'menu' | 'picker'; readonly at: Element };

/** What can be done with a message. */
export function ActionBar({ message, isOwn, onReply, onEdit, onPanel, onDone }: ActionBarProps) {
  const conversation = useConversation();
  const [panel, setPanel] = useState<Panel | null>(null);
  const close = () => {
    // At once: it gives the focus back to its button, and the bar stays where the focus is.
    flushSync(() => setPanel(null));
    onPanel(false);
    onDone();
  };
  const toggle = (kind: Panel['kind']) => (event: MouseEvent) => {
    if (panel?.kind === kind) return close();
    setPanel({ kind, at: event.currentTarget });
    onPanel(true);
  };
  // Also when the message is deleted under an open menu.
  const tellPanel = useEffectEvent(onPanel);
  useEffect(() => () => tellPanel(false), []);
  const react = (emoji: string, pressed: Element) => {
    toggleReaction(conversation, { messageId: message.id, emoji, isMine: false }, pressed);
    close();
  };

  return (
    // Quiet, since the list around it reads new content out.
    <div className={styles.tools} aria-live="off">
      <div className="float actbar" role="toolbar" aria-label="Message actions">
        {QUICK_REACTIONS.slice(0, 4).map(emoji => (
          <IconButton
            key={emoji}
            label={`React ${emoji}`}
            onClick={event => react(emoji, event.currentTarget)}
          >
            {emoji}
          </IconButton>
        ))}
        <IconButton
          label="Add reaction"
          aria-haspopup="dialog"
          aria-expanded={panel?.kind === 'picker'}
          onClick={toggle('picker')}
        >
          <SmilePlus />
        </IconButton>
        <IconButton label="Reply" onClick={onReply}>
          <Reply />
        </IconButton>
        <IconButton
          label="More"
          aria-haspopup="menu"
          aria-expanded={panel?.kind === 'menu'}
          onClick={toggle('menu')}
        >
          <Ellipsis />
        </IconButton>

        {panel?.kind === 'picker' && (
          <ReactionPicker anchor={panel.at} onClose={close} onPick={emoji => react(emoji, panel.at)} />
        )}
        {panel?.kind === 'menu' && (
          <Menu at={panel.at} label="Message actions" onClose={close}>
            <MenuItem icon={<Reply />} onClick={onReply}>
              Reply
            </MenuItem>
            <MenuItem
              icon={<Copy />}
              onClick={() => ignoreFailure(copy(message.content), 'the browser has refused it')}
            >
              Copy text
            </MenuItem>
            <MenuItem
              icon={message.isPinned ? <PinOff /> : <Pin />}
              onClick={() => conversation.pin(message.id, !message.isPinned)}
            >
              {message.isPinned ? 'Unpin message' : 'Pin message'}
            </MenuItem>
            {isOwn && !message.poll && (
              <MenuItem icon={<Pencil />} onClick={onEdit}>
                Edit
              </MenuItem>
            )}
            {isOwn && (
              <MenuItem icon={<Trash2 />} danger onClick={() => conversation.remove(message.id)}>
                Delete
              </MenuItem>
            )}
          </Menu>
        )}
      </div>
    </div>
  );
}
