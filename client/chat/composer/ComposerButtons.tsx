import { Paperclip } from 'lucide-react';
import { useState } from 'react';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { keepFocus } from '#ui/controls/keepFocus.ts';
import { Menu, MenuItem } from '#ui/layers/Menu.tsx';
import type { ComposerAction } from '../composerProps.ts';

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
  onChoose(): void;
};

export function AttachButton({ label, disabled, actions, onChoose }: AttachButtonProps) {
  const [menuAt, setMenuAt] = useState<Element | null>(null);
  const hasMenu = actions.length > 0;
  return (
    <>
      <IconButton
        label={label}
        disabled={disabled}
        aria-haspopup={hasMenu ? 'menu' : undefined}
        onClick={event => (hasMenu ? setMenuAt(event.currentTarget) : onChoose())}
      >
        <Paperclip />
      </IconButton>
      {menuAt && (
        <Menu at={menuAt} label="Attach" onClose={() => setMenuAt(null)}>
          <MenuItem icon={<Paperclip />} onClick={onChoose}>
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
