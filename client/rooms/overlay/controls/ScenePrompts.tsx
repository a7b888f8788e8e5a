import type { ReactNode } from 'react';
import type { ScenePrompt, ViewPoint } from '../../scene/loungeScene.ts';
import { useRoomView } from '../roomView.ts';
import styles from './prompts.module.css';

const SEAT_TEXTS: Readonly<Record<Exclude<ScenePrompt['action'], 'none'>, string>> = {
  sit: 'Sit here',
  lie: 'Lie down',
  stand: 'Get up',
};

/** What the user can do where they stand, shown in its place. */
export function ScenePrompts() {
  const prompt = useRoomView(view => view.prompt);
  const scene = useRoomView(view => view.scene);
  if (!prompt) return null;
  const { action, use } = prompt;
  // The button goes as soon as one walks on, and must not take the focus with it.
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

const Prompt = ({ at, hotkey, onClick, children }: PromptProps) => (
  <button
    type="button"
    className={`glass ${styles.prompt}`}
    style={{ '--x': `${at.x}px`, '--y': `${at.y}px` }}
    onClick={onClick}
  >
    <kbd>{hotkey}</kbd>
    {children}
  </button>
);
