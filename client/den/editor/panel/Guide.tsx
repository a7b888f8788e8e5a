/*
 * Explains how to decorate in four steps and highlights the one that fits what the user is doing.
 * A hook keeps whether the guide is shown, both in state and in storage, and its result is meant
 * to feed the guide component. The highlighted step is derived from the editor's state, so there
 * is no progress to store.
 */
import { useRef, useState } from 'react';
import { readStored, writeStored } from '#core/storage/storage.ts';
import { Button } from '#ui/controls/Button.tsx';
import { useScrollIntoView } from '#ui/useScrollIntoView.ts';
import { useDenEditor } from '../editing/editorContext.ts';
import type { DenEditorState } from '../editing/editorStore.ts';
import { Steps } from '../rows/Steps.tsx';
import styles from './panel.module.css';

const KEY = 'quorvel.den.help';

/** Shows the guide on each visit until the user hides it. */
export function useGuide() {
  // Only the stored word "hidden" hides the guide; a first visit, with nothing stored, shows it.
  // The function form reads storage just for the first render.
  const [isShown, setIsShown] = useState(() => readStored(KEY) !== 'hidden');
  /** True if the user opened the guide during this visit, instead of finding it open. */
  const [isAskedFor, setIsAskedFor] = useState(false);
  // Opening sets isAskedFor and closing clears it, since both new values are the opposite of the
  // current isShown.
  const toggle = () => {
    writeStored(KEY, isShown ? 'hidden' : 'shown');
    setIsShown(!isShown);
    setIsAskedFor(!isShown);
  };
  return { isShown, isAskedFor, toggle };
}

/**
 * The order matters: currentStep returns positions in this array.
 */
const STEPS = [
  <>
    <b>Pick an item</b> from the catalogue (or search for it).
  </>,
  <>
    <b>Tap the plan</b> where it should go. Tap again to add another.
  </>,
  <>
    <b>Drag</b> pieces to move them; select one to recolour, rotate or delete.
  </>,
  <>
    <b>Build rooms</b>: open the <b>Rooms</b> tab, draw walls on the plan and add doorways between them.
  </>,
];

/**
 * Positions count from 0, so 3 is building rooms. The tab is checked first and wins over a tool or
 * selection; placing comes next, and a selected item matters only when nothing is being placed.
 */
function currentStep({ tab, tool, selection }: DenEditorState): number | undefined {
  if (tab === 'walls') return 3;
  if (tool?.kind === 'place') return 1;
  return selection?.kind === 'item' ? 2 : 0;
}

/** Explains how to decorate. Shown below the plan, because newcomers should see the plan first. */
export function Guide({ isAskedFor, onDone }: { isAskedFor: boolean; onDone: () => void }) {
  const guide = useRef<HTMLElement>(null);
  // Scrolls only for a guide the user asked for; one that is open from the start shouldn't pull
  // the view away from the plan.
  useScrollIntoView(guide, isAskedFor);
  const current = useDenEditor().useDenEditorState(currentStep);
  return (
    <section ref={guide} className={styles.guide} aria-label="How to decorate">
      <Steps steps={STEPS} current={current} />
      <p className="hint">
        <b>More:</b> <b>Style</b> resizes the room (blueprint), swaps themes and recolours the walls and
        floor. Tap the TV on the plan to move or recolour it. Wall items snap to the nearest wall; Precision
        position nudges anything 5 cm. Save room to keep your changes.
      </p>
      <Button onClick={onDone}>Got it</Button>
    </section>
  );
}
