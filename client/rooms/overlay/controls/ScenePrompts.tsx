import { type ReactNode, useLayoutEffect, useRef } from 'react';
import type { ScenePrompt, ViewPoint } from '../../scene/loungeScene.ts';
import { findFreePosition, measureOccupied } from '../freePosition.ts';
import { useRoomView } from '../roomView.ts';
import styles from './prompts.module.css';

const SEAT_TEXTS: Readonly<Record<Exclude<ScenePrompt['action'], 'none'>, string>> = {
  sit: 'Sit here',
  lie: 'Lie down',
  stand: 'Get up',
};

/** Shows what the user can do at their current position in the room. */
export function ScenePrompts() {
  const prompt = useRoomView(view => view.prompt);
  const scene = useRoomView(view => view.scene);
  if (!prompt) return null;
  const { action, use } = prompt;
  // Moves the focus to the scene, because the button disappears when the user walks away.
  const act = (run: (() => void) | undefined) => () => {
    run?.();
    scene?.focus();
  };
  return (
    <>
      {action !== 'none' && (
        <Prompt at={prompt} hotkey="E" onClick={act(() => scene?.sitOrStand())}>
          {SEAT_TEXTS[action]}
        </Prompt>
      )}
      {use && (
        <Prompt at={use} hotkey={use.key} onClick={act(() => scene?.interact())}>
          {use.label}
        </Prompt>
      )}
    </>
  );
}

type PromptProps = {
  readonly at: ViewPoint;
  readonly hotkey: string;
  readonly onClick: () => void;
  readonly children: ReactNode;
};

/**
 * Time between two searches for free space, because other controls can appear or move without notice, such as a table's
 * label that follows the camera.
 */
const CHECK_EVERY_MS = 200;

/** Selector for the prompts, which move out of the way of all other controls. */
export const PROMPT = '[data-prompt]';

function Prompt({ at: { x, y }, hotkey, onClick, children }: PromptProps) {
  const button = useRef<HTMLButtonElement>(null);
  useLayoutEffect(() => {
    const prompt = button.current;
    const room = prompt?.parentElement;
    if (!prompt || !room) return;
    const size = { width: prompt.offsetWidth, height: prompt.offsetHeight };
    // The second prompt moves out of the way of the first.
    const others = prompt.previousElementSibling?.matches(PROMPT)
      ? `${PROMPT}:not(:has(+ ${PROMPT}))`
      : PROMPT;
    const updatePosition = () => {
      const place = findFreePosition({ x, y: y - size.height / 2 }, size, measureOccupied(room, others));
      prompt.toggleAttribute('data-away', !place);
      if (place) prompt.style.cssText = `--x: ${place.left}px; --y: ${place.top}px`;
    };
    updatePosition();
    const timer = setInterval(updatePosition, CHECK_EVERY_MS);
    return () => clearInterval(timer);
  });
  return (
    <button ref={button} type="button" className={`glass ${styles.prompt}`} data-prompt="" onClick={onClick}>
      <kbd>{hotkey}</kbd>
      {children}
    </button>
  );
}
