import type { ReactNode } from 'react';
import { Button } from '#ui/controls/Button.tsx';
import { useDenEditor } from '../editing/editorContext.ts';
import styles from './toolBanner.module.css';

/** Explains what the next press on the plan does, with a button to stop. */
export function ToolBanner({ emoji, children }: { emoji: ReactNode; children: ReactNode }) {
  const { endTool } = useDenEditor();
  return (
    <div className={styles.banner} role="status">
      {emoji && <i aria-hidden="true">{emoji}</i>}
      <span>{children}</span>
      <Button size="small" onClick={endTool}>
        Done
      </Button>
    </div>
  );
}
