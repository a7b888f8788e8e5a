/*
 * Puts Markdown-like marks around the selected text of a text field, or quotes its line. Shortcuts
 * and toolbar buttons take the same path: the field's current text and selection go through a
 * function that returns an `Edit`, which `applyEdit` then carries out. The only state is whether
 * something is selected, which decides if the toolbar is rendered, so the caller must connect the
 * select and blur handlers to the field.
 */
import { Bold, Code, EyeOff, Italic, Quote, Strikethrough, Underline } from 'lucide-react';
import { type KeyboardEvent, type ReactNode, type RefObject, useState } from 'react';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { getShortcutKey } from '#ui/shortcutKey.ts';
import { applyEdit, type Edit, quoteLine, wrapSelection } from './edits.ts';
import styles from './writing.module.css';

/**
 * `Partial` makes a lookup of any other key possibly undefined, which `onFormatKeyDown` relies on.
 */
const KEYS: Partial<Record<string, string>> = { b: '**', i: '*', u: '__' };

type FormatButtonProps = {
  readonly title: string;
  onClick(): void;
  readonly children: ReactNode;
};

/** A button that keeps the focus and the selection in the text field. */
const FormatButton = ({ title, onClick, children }: FormatButtonProps) => (
  <IconButton label={title} tabIndex={-1} onMouseDown={event => event.preventDefault()} onClick={onClick}>
    {children}
  </IconButton>
);

/** Formats the selected text, with keyboard shortcuts and with a toolbar. */
export function useFormatting(fieldRef: RefObject<HTMLTextAreaElement | null>) {
  const [hasSelection, setHasSelection] = useState(false);

  const change = (edit: (text: string, selection: readonly [number, number]) => Edit) => {
    const field = fieldRef.current;
    // Reads the selection from the field at the moment of the edit, not from state. With `word`
    // selected at 2 to 6, `**` gives `**word**` and selects 4 to 8.
    if (field) applyEdit(field, edit(field.value, [field.selectionStart, field.selectionEnd]));
  };
  const wrap = (prefix: string, suffix = prefix) =>
    change((text, selection) => wrapSelection(text, selection, prefix, suffix));

  return {
    wrap,
    /** Returns true if the key was a shortcut. */
    onFormatKeyDown(event: KeyboardEvent): boolean {
      const marks = KEYS[getShortcutKey(event)];
      // Alt is excluded because some keyboard layouts report AltGr as Ctrl+Alt while typing a
      // character.
      if (!marks || event.altKey || !(event.ctrlKey || event.metaKey)) return false;
      // Browsers have their own actions for some of these keys, such as Ctrl+U.
      event.preventDefault();
      wrap(marks);
      return true;
    },
    onSelect: () => {
      const field = fieldRef.current;
      setHasSelection(field !== null && field.selectionStart !== field.selectionEnd);
    },
    // Clicks on the toolbar don't get here, because its buttons prevent the default of
    // `mousedown`. Otherwise the toolbar would vanish before the click.
    onBlur: () => setHasSelection(false),
    toolbar: hasSelection && (
      <div className={`float ${styles.toolbar}`} role="toolbar" aria-label="Formatting">
        <FormatButton title="Bold" onClick={() => wrap('**')}>
          <Bold className="icon-small" />
        </FormatButton>
        <FormatButton title="Italic" onClick={() => wrap('*')}>
          <Italic className="icon-small" />
        </FormatButton>
        <FormatButton title="Underline" onClick={() => wrap('__')}>
          <Underline className="icon-small" />
        </FormatButton>
        <FormatButton title="Strikethrough" onClick={() => wrap('~~')}>
          <Strikethrough className="icon-small" />
        </FormatButton>
        <FormatButton title="Quote" onClick={() => change(quoteLine)}>
          <Quote className="icon-small" />
        </FormatButton>
        <FormatButton title="Code" onClick={() => wrap('`')}>
          <Code className="icon-small" />
        </FormatButton>
        <FormatButton title="Spoiler" onClick={() => wrap('||')}>
          <EyeOff className="icon-small" />
        </FormatButton>
      </div>
    ),
  };
}
