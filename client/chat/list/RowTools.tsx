import {
  type ComponentProps,
  type MouseEvent,
  type RefObject,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react';
import { createPortal } from 'react-dom';
import type { Message } from '#core/messages/conversation.ts';
import { keepFocus } from '#ui/controls/keepFocus.ts';
import type { Point } from '#ui/layers/placement.ts';
import { useLongPress } from '#ui/layers/useLongPress.ts';
import { useConversation, useConversationAppearance, useConversationState } from '../conversationContext.ts';
import { ActionBar } from '../message/ActionBar.tsx';
import type { MessageHandlers } from '../message/MessageRow.tsx';
import { getAuthor, type People } from '../people.ts';
import { approachesBar } from './approachesBar.ts';
import { findRow, ROW, walkMessages } from './walkMessages.ts';

const FOCUSED_ROW = `${ROW}:focus-visible, ${ROW}:has(:focus-visible)`;

/** Screen readers notice added messages within this time. */
const READ_OUT_AFTER_MS = 1_000;

type RowToolsProps = ComponentProps<'div'> & {
  readonly ref: RefObject<HTMLDivElement | null>;
  /** Id of the first message with a row, or 0 if there is none. Null until the conversation is open. */
  readonly firstId: number | null;
  readonly people: People;
  readonly readerId: string;
  readonly editingId: number | null;
  readonly on: MessageHandlers;
};

/** True if screen readers may announce added messages. False while older ones appear above, because those aren't new. */
function useAnnounces(firstId: number | null): boolean {
  const [knownId, setKnownId] = useState<number | null>(null);
  useEffect(() => {
    const timer = setTimeout(() => setKnownId(firstId), READ_OUT_AFTER_MS);
    return () => clearTimeout(timer);
  }, [firstId]);
  return firstId !== null && knownId !== null && firstId >= knownId;
}

/** Searches from the end, where people usually read, because this runs on every change in the store. */
function findMessage(row: Element | null, messages: readonly Message[]) {
  const messageId = Number(row?.getAttribute('data-mid'));
  return messages.findLast(({ id }) => id === messageId);
}

/**
 * A list of messages with a single action bar. The bar moves to the row under the mouse, the focus or a long press, so rows
 * need no buttons or state of their own and don't render when the mouse passes.
 */
export function RowTools(props: RowToolsProps) {
  const { ref, firstId, people, readerId, editingId, on, children, ...list } = props;
  const { state } = useConversation();
  const { getSystemMessage, actions } = useConversationAppearance();
  const [row, setRow] = useState<Element | null>(null);
  const [isPanelOpen, setPanelOpen] = useState(false);
  const message = useConversationState(({ messages }) => row && findMessage(row, messages));
  const isLive = useAnnounces(firstId);

  /** The row under the mouse. */
  const pointed = useRef<Element | null>(null);
  const mouse = useRef<Point>({ x: -1, y: -1 });
  const settle = () => setRow(pointed.current ?? ref.current?.querySelector(FOCUSED_ROW) ?? null);
  const point = (next: Element | null) => {
    pointed.current = next;
    if (!isPanelOpen) settle();
  };

  // If a dialog opens under the mouse, the list gets no `pointerleave`.
  const leave = useEffectEvent(({ pointerType, target }: PointerEvent) => {
    const isInside = target instanceof Node && ref.current?.contains(target);
    if (pointerType === 'mouse' && !isInside) point(null);
  });
  useEffect(() => {
    if (!row || isPanelOpen) return;
    document.addEventListener('pointermove', leave);
    return () => document.removeEventListener('pointermove', leave);
  }, [row, isPanelOpen]);

  const followFocus = useEffectEvent(({ target }: FocusEvent) => {
    if (!isPanelOpen && target instanceof Element && target.matches(':focus-visible'))
      setRow(findRow(target));
  });
  // Listen for the native event, because React's `onFocus` misses the focus that a closing dialog returns.
  useEffect(() => {
    const list = ref.current;
    const onFocus = (event: FocusEvent) => followFocus(event);
    list?.addEventListener('focusin', onFocus);
    return () => list?.removeEventListener('focusin', onFocus);
  }, [ref]);

  const isSystemMessage = ({ systemType }: Message) => Boolean(systemType && getSystemMessage(systemType));
  const [menuPoint, setMenuPoint] = useState<Point | null>(null);
  const [menuCount, setMenuCount] = useState(0);
  /** Returns the row whose menu a right-click opens, or null if there is none. */
  const findMenuRow = ({ target, defaultPrevented }: MouseEvent) => {
    const menuRow = actions.opensOnRightClick && !defaultPrevented ? findRow(target) : null;
    const message = findMessage(menuRow, state().messages);
    return message && message.id !== editingId && !isSystemMessage(message) ? menuRow : null;
  };
  const openMenu = (event: MouseEvent) => {
    const menuRow = findMenuRow(event);
    if (!menuRow) return;
    event.preventDefault();
    setRow(menuRow);
    setMenuCount(menuCount + 1);
    setMenuPoint({ x: event.clientX, y: event.clientY });
  };

  const longPress = useLongPress((_x, _y, { target }) => setRow(findRow(target)));
  // A bar opened by a long press stays until the user touches something else.
  useEffect(() => {
    if (!row || isPanelOpen) return;
    const hide = ({ pointerType, target }: PointerEvent) => {
      const isInBar = target instanceof Element && target.closest('.action-bar');
      if (pointerType !== 'mouse' && !isInBar) setRow(null);
    };
    document.addEventListener('pointerdown', hide);
    return () => document.removeEventListener('pointerdown', hide);
  }, [row, isPanelOpen]);

  // When the focused message is deleted, move the focus to the list, so that the keyboard keeps working.
  const isGone = row !== null && !message;
  useEffect(() => {
    const { activeElement, body } = document;
    // The row of a deleted message may stay in the page for a moment.
    if (isGone && (activeElement === body || row.contains(activeElement)))
      ref.current?.focus({ preventScroll: true });
  }, [isGone, row, ref]);

  /** An element after the last message. */
  const end = useRef<HTMLSpanElement>(null);

  return (
    <div
      role="log"
      aria-live={isLive ? 'polite' : 'off'}
      // Screen readers announce new messages, but not the running time of a recording or the number of votes.
      aria-relevant="additions"
      {...list}
      ref={ref}
      onPointerLeave={({ pointerType }) => pointerType === 'mouse' && point(null)}
      onBlur={({ currentTarget, relatedTarget }) => {
        if (!isPanelOpen && !currentTarget.contains(relatedTarget)) settle();
      }}
      onKeyDown={event => walkMessages(event, end.current)}
      // A right-click keeps the focus in the text field, like a click in the action bar.
      onMouseDown={event => event.button === 2 && findMenuRow(event) && keepFocus(event)}
      onContextMenu={openMenu}
      onDoubleClick={({ target }) => {
        // Ignores links and buttons: they have their own click, and some people double-click everything.
        const text = target instanceof Element && !target.closest('a, button') && target.closest('.text');
        const said = text && findMessage(findRow(text), state().messages);
        if (said) on.reply(said);
      }}
      {...longPress.handlers}
      onPointerMove={event => {
        longPress.handlers?.onPointerMove(event);
        const { pointerType, clientX: x, clientY: y, target } = event;
        // Ignore events without movement: browsers also send them when the list scrolls under a resting mouse. The bar
        // then stays with its message.
        if (pointerType !== 'mouse' || (x === mouse.current.x && y === mouse.current.y)) return;
        const from = mouse.current;
        mouse.current = { x, y };
        const bar = pointed.current?.querySelector('.action-bar')?.getBoundingClientRect();
        if (!bar || !approachesBar(bar, from, mouse.current)) point(findRow(target));
      }}
      onClickCapture={event => {
        if (!longPress.fired()) return;
        event.preventDefault();
        event.stopPropagation();
      }}
    >
      {children}
      <span ref={end} className="visually-hidden" tabIndex={-1} />
      {row &&
        message &&
        !isSystemMessage(message) &&
        message.id !== editingId &&
        !row.matches('[data-quiet]') &&
        createPortal(
          <ActionBar
            // Each right-click needs a new bar, because the bar opens its menu when it is mounted.
            key={`${message.id} ${menuCount}`}
            message={message}
            isOwn={message.authorId === readerId}
            author={getAuthor(message, people)}
            menuPoint={menuPoint}
            onReply={() => on.reply(message)}
            onEdit={() => on.edit(message)}
            onDelete={() => on.remove(message)}
            onPanel={setPanelOpen}
            onDone={() => {
              setMenuPoint(null);
              // After a choice by keyboard, the bar stays here, wherever the mouse is.
              if (!row.matches(FOCUSED_ROW)) settle();
            }}
          />,
          row,
        )}
    </div>
  );
}
