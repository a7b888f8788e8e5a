/*
 * Draws the buttons of the message bar, while their effects come in through props. The attach
 * button opens the file dialog, or a menu if it was given further actions, and hands the chosen
 * files to its caller. The send button takes another form as soon as files are involved.
 */
import { ArrowUp, Paperclip } from 'lucide-react';
import { useRef, useState } from 'react';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { keepFocus } from '#ui/controls/keepFocus.ts';
import { Menu, MenuItem } from '#ui/layers/Menu.tsx';
import type { ComposerAction } from '../composerProps.ts';

/**
 * The focus is kept on mouse down, because the browser moves it before the click arrives.
 */
export const ComposerButton = ({ label, icon, disabled, run }: ComposerAction) => (
  <IconButton label={label} disabled={disabled} onMouseDown={keepFocus} onClick={run}>
    {icon}
  </IconButton>
);

type AttachButtonProps = {
  readonly label: string;
  readonly disabled: boolean;
  /** Other actions, shown in a menu if the bar is too narrow for their buttons. */
  readonly actions: readonly ComposerAction[];
  onChoose(files: Iterable<File>): void;
};

export function AttachButton({ label, disabled, actions, onChoose }: AttachButtonProps) {
  const input = useRef<HTMLInputElement>(null);
  const choose = () => input.current?.click();
  // The button that opened the menu, or null while it is closed.
  const [menuAt, setMenuAt] = useState<Element | null>(null);
  const hasMenu = actions.length > 0;
  return (
    <>
      <input
        ref={input}
        type="file"
        multiple
        hidden
        onChange={({ currentTarget }) => {
          // The caller must copy the files before it returns, because the reset below can empty
          // the list.
          onChoose(currentTarget.files ?? []);
          // Reset the field, so that the user can choose the same file again.
          currentTarget.value = '';
        }}
      />
      <IconButton
        label={label}
        disabled={disabled}
        aria-haspopup={hasMenu ? 'menu' : undefined}
        onClick={event => (hasMenu ? setMenuAt(event.currentTarget) : choose())}
      >
        <Paperclip />
      </IconButton>
      {menuAt && (
        <Menu at={menuAt} label="Attach" onClose={() => setMenuAt(null)}>
          <MenuItem icon={<Paperclip />} onClick={choose}>
            Attach files
          </MenuItem>
          {actions.map(({ label, icon, disabled, run }) => (
            <MenuItem key={label} icon={icon} disabled={disabled} onClick={run}>
              {label}
            </MenuItem>
          ))}
        </Menu>
      )}
    </>
  );
}

type SendButtonProps = {
  readonly hasFiles: boolean;
  readonly disabled: boolean;
  onClick(): void;
};

/**
 * In the composer, files together with `disabled` mean that uploads are running and there is
 * nothing new to send, so the button shows "…". Typing a word then brings "Send" back.
 */
export const SendButton = ({ hasFiles, disabled, onClick }: SendButtonProps) =>
  hasFiles ? (
    <Button kind="primary" busy={disabled && '…'} onMouseDown={keepFocus} onClick={onClick}>
      Send
    </Button>
  ) : (
    <IconButton
      label="Send"
      kind={disabled ? undefined : 'primary'}
      disabled={disabled}
      onMouseDown={keepFocus}
      onClick={onClick}
    >
      <ArrowUp />
    </IconButton>
  );
