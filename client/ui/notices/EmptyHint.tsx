import type { ReactNode } from 'react';

type EmptyHintProps = {
  emoji: string;
  text: ReactNode;
  /** Buttons for what the user can do next. At most one main button. */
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
