import { Ellipsis, Forward, Reply, SmilePlus } from 'lucide-react';
import { type MouseEvent, useEffect, useEffectEvent, useState } from 'react';
import { flushSync } from 'react-dom';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import type { Message } from '#core/messages/conversation.ts';
import { openDialog } from '#core/navigation/screens.ts';
import type { Person } from '#core/people/person.ts';
import { hasOwnKeyboard } from '#core/platform/hasOwnKeyboard.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { keepFocus } from '#ui/controls/keepFocus.ts';
import type { Point } from '#ui/layers/placement.ts';
import type { Anchor } from '#ui/layers/usePlacement.ts';
import { useConversation, useConversationAppearance } from '../conversationContext.ts';
import { canForward, createForwardSource } from '../forward/forwardSource.ts';
import { QUICK_REACTIONS } from '../reactions/quickReactions.ts';
import { toggleReaction } from '../reactions/toggleReaction.ts';
import styles from './actionBar.module.css';

const ReactionPicker = lazyComponent(() => import('#parts/ReactionPicker.tsx'), 'soon');
const MessageMenu = lazyComponent(() => import('./MessageMenu.tsx'), 'soon');

/** Leaves out pictures and the quotes of replies, because they are large enough to be pressed next to the bar. */
const CONTROLS = ':is(a, button, input):not(.action-bar *, .reply, :has(img))';

/**
 * Folds a bar to its last button if it would cover anything that can be pressed. Otherwise, a click on a link could add a
 * reaction. The bar unfolds under the mouse.
 */
function foldIfCovering(bar: HTMLElement): void {
  const controls = bar.closest('[role="log"]')?.querySelectorAll(CONTROLS) ?? [];
  const { left, top, right, bottom } = bar.getBoundingClientRect();
  const isCovered = (control: Element) =>
    [...control.getClientRects()].some(
      box => box.left < right && box.right > left && box.top < bottom && box.bottom > top,
    );
  bar.toggleAttribute('data-folds', [...controls].some(isCovered));
}

/**
 * Folds the bar when necessary. Checks again after scrolling, because a long message scrolls under its bar. Returns
 * a function that stops it.
 */
function keepFolded(bar: HTMLElement | null): (() => void) | undefined {
  if (!bar) return undefined;
  const check = () => foldIfCovering(bar);
  check();
  // Listen in the capture phase, because `scrollend` doesn't bubble.
  document.addEventListener('scrollend', check, { capture: true });
  return () => document.removeEventListener('scrollend', check, { capture: true });
}

type ActionBarProps = {
  readonly message: Message;
  readonly isOwn: boolean;
  readonly author: Person;
  /** Where the user right-clicked to open the menu. */
  readonly menuPoint: Point | null;
  onReply(): void;
  onEdit(): void;
  onDelete(): void;
  /** Called when a menu or picker opens or closes. The bar stays while one is open. */
  onPanel(isOpen: boolean): void;
  /** Called when the user has chosen something, or closed a menu or picker. */
  onDone(): void;
};

type Panel = { readonly kind: 'menu' | 'picker'; readonly at: Anchor };

export function ActionBar({ message, isOwn, author, menuPoint, ...on }: ActionBarProps) {
  const { onReply, onEdit, onDelete, onPanel, onDone } = on;
  const conversation = useConversation();
  const { actions } = useConversationAppearance();
  const [panel, setPanel] = useState<Panel | null>(menuPoint && { kind: 'menu', at: menuPoint });
  const close = () => {
    // Close the panel immediately. This returns the focus to its button, and without the focus, the bar would disappear.
    flushSync(() => setPanel(null));
    onPanel(false);
    onDone();
  };
  const open = (next: Panel) => {
    setPanel(next);
    onPanel(true);
  };
  const toggle = (kind: Panel['kind']) => (event: MouseEvent) => {
    if (panel?.kind === kind) close();
    else open({ kind, at: event.currentTarget });
  };
  const notifyPanel = useEffectEvent(onPanel);
  useEffect(() => {
    if (menuPoint) notifyPanel(true);
    // Also runs if the message is deleted while its menu is open.
    return () => notifyPanel(false);
  }, [menuPoint]);
  const react = (emoji: string, pressed: Anchor) => {
    toggleReaction(conversation, { messageId: message.id, emoji, isMine: false }, pressed);
    close();
  };
  const forward = () => openDialog('forward', { source: createForwardSource(message, author.displayName) });

  return (
    // Not announced to screen readers, unlike new messages in the list around it.
    <div className={styles.tools} aria-live="off">
      <div
        ref={keepFolded}
        className="float action-bar"
        role="toolbar"
        aria-label="Message actions"
        // Keeps the focus in the text field, so that it returns there when the menu closes. On phones,
        // that would open the keyboard.
        onMouseDown={event => hasOwnKeyboard() && keepFocus(event)}
      >
        {actions.hasQuickReactions &&
          QUICK_REACTIONS.slice(0, 4).map(emoji => (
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
        {canForward(message) && (
          <IconButton label="Forward" onClick={forward}>
            <Forward />
          </IconButton>
        )}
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
          <MessageMenu
            message={message}
            isOwn={isOwn}
            author={author}
            at={panel.at}
            onReact={event => {
              // Don't close the menu as well: on phones, the bar would disappear with it.
              event.stopPropagation();
              open({ kind: 'picker', at: panel.at });
            }}
            onReply={onReply}
            onForward={forward}
            onEdit={onEdit}
            onDelete={onDelete}
            onClose={close}
          />
        )}
      </div>
    </div>
  );
}
