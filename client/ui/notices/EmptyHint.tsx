import type { ReactNode } from 'react';

type EmptyHintProps = {
  emoji: string;
  text: ReactNode;
  /** What one could do about it: one main button at most. */
  children?: ReactNode;
};

export function EmptyHint({ emoji, text, children }: EmptyHintProps) {
  return (
    <div className="empty">
      <span className="picture" aria-hidden="true">
        {emoji}
      </span>
      <p>{text}</p>
      {children}
    </div>
  );
}
