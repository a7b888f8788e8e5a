/*
 * Changes the user's reaction through `runMessageAction` and celebrates an added one with short
 * animations. The burst creates plain elements in the page body, outside React, so each one that
 * `fly` puts there must also be handed to `removeAfterAnimation`, or it would stay in the
 * document.
 */
import type { Conversation } from '#core/messages/conversation.ts';
import type { Anchor } from '#ui/layers/usePlacement.ts';
import { runMessageAction } from '../chatNotices.ts';

type Pressed = { readonly messageId: number; readonly emoji: string; readonly isMine: boolean };

/** Adds a reaction, with a burst of emoji from the pressed control, or removes the user's own. */
export function toggleReaction(
  conversation: Conversation,
  { messageId, emoji, isMine }: Pressed,
  pressed: Anchor,
): void {
  // The key is the same for adding and removing one emoji on one message, and differs for any
  // other emoji or message.
  void runMessageAction(conversation, {
    key: `react ${messageId} ${emoji}`,
    errorText: 'Could not change your reaction.',
    run() {
      // The burst starts before the request, so it doesn't wait for the server. It has already
      // played if the request then fails.
      if (!isMine) burstReaction(emoji, pressed);
      return conversation.react(messageId, emoji, isMine);
    },
  });
}

const CELEBRATION_EMOJIS: readonly string[] = ['🎉', '🎊'];
const BURST_COLORS = ['#6d5cff', '#3bc9e2', '#3ba55d', '#e2a23b', '#e23b9a', '#e23b3b', '#ffffff'] as const;

const between = (low: number, high: number) => low + Math.random() * (high - low);

/** Removes an element when its animation ends, or after `ms` if it never does. */
function removeAfterAnimation(element: Element, animation: Animation, ms: number) {
  // `onfinish` doesn't fire for a cancelled animation, so the timer is the fallback. `ms` must
  // exceed the delay and duration together, or it would cut the animation short.
  const timer = setTimeout(() => element.remove(), ms);
  animation.onfinish = () => {
    clearTimeout(timer);
    element.remove();
  };
}

function fly(
  element: HTMLElement,
  x: number,
  y: number,
  frames: Keyframe[],
  timing: KeyframeAnimationOptions,
) {
  // Screen readers should not read out these decorative copies.
  element.ariaHidden = 'true';
  Object.assign(element.style, {
    position: 'fixed',
    left: `${x}px`,
    top: `${y}px`,
    zIndex: 'var(--z-toast)',
    pointerEvents: 'none',
    lineHeight: '1',
  });
  document.body.append(element);
  // Filling both ways holds the first frame during the delay and the last one until the element is
  // removed. Without it, a piece would show in its plain style before and after its flight.
  return element.animate(frames, { easing: 'ease-out', fill: 'both', ...timing });
}

function burstConfetti(x: number, y: number) {
  for (let index = 0; index < 18; index += 1) {
    const piece = document.createElement('i');
    piece.style.cssText = `width: 8px; height: 8px; background: ${BURST_COLORS[index % BURST_COLORS.length]}`;
    const direction = between(0, 2 * Math.PI);
    const distance = between(55, 145);
    // The extra 50px shifts the whole burst upwards. At a distance of 100px, a piece flying
    // straight up ends 150px above the start, and one flying straight down only 50px below it.
    const end = `translate(${Math.cos(direction) * distance}px, ${Math.sin(direction) * distance - 50}px)`;
    const flight = fly(
      piece,
      x,
      y,
      [{ transform: 'none' }, { transform: `${end} rotate(${between(-360, 360)}deg)`, opacity: 0 }],
      { duration: 950, delay: between(0, 60) },
    );
    removeAfterAnimation(piece, flight, 1_400);
  }
}

function getCenter(element: Element) {
  const { left, top, width, height } = element.getBoundingClientRect();
  return { x: left + width / 2, y: top + height / 2 };
}

/** Celebrates a reaction. The emoji rises from the pressed control, and party emoji add confetti. */
function burstReaction(emoji: string, from: Anchor): void {
  const { x, y } = from instanceof Element ? getCenter(from) : from;
  // The copies start 35 ms apart. The last one waits 140 ms and ends after 990 ms, well before the
  // fallback at 1,300 ms.
  for (let index = 0; index < 5; index += 1) {
    const copy = document.createElement('span');
    copy.textContent = emoji;
    copy.style.fontSize = `${between(18, 34)}px`;
    const rise = fly(
      copy,
      x + between(-18, 18),
      y,
      [
        { transform: 'translate(-50%, -50%) scale(0.5)', opacity: 0 },
        { transform: 'translate(-50%, -130%) scale(1.5)', opacity: 1, offset: 0.35 },
        { transform: 'translate(-50%, -330%) scale(1.2)', opacity: 0 },
      ],
      { duration: 850, delay: 35 * index },
    );
    removeAfterAnimation(copy, rise, 1_300);
  }
  if (CELEBRATION_EMOJIS.includes(emoji)) burstConfetti(x, y);
}
