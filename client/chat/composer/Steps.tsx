/*
 * Turns composer steps into controls, either as an icon button of their own or as entries in the
 * menu behind the paperclip. Without further steps the paperclip chooses files at once; with some,
 * it opens a menu whose first entry does that.
 */
import { Paperclip } from 'lucide-react';
import { useState } from 'react';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { keepFocus } from '#ui/controls/keepFocus.ts';
import { Menu, MenuItem } from '#ui/layers/Menu.tsx';
import type { ComposerStep } from '../composerProps.ts';

export const StepButton = ({ label, icon, disabled, run }: ComposerStep) => (
  <IconButton label={label} disabled={disabled} onMouseDown={keepFocus} onClick={run}>
    {icon}
  </IconButton>
);

type AttachButtonProps = {
  readonly label: string;
  readonly disabled: boolean;
  /** Other actions, shown in a menu if the bar is too narrow for their buttons. */
  readonly steps: readonly ComposerStep[];
  onChoose(): void;
};

export function AttachButton({ label, disabled, steps, onChoose }: AttachButtonProps) {
  // The clicked button itself is the state: it tells that the menu is open and where to place it.
  // Null means closed.
  const [menuAt, setMenuAt] = useState<Element | null>(null);
  const hasMenu = steps.length > 0;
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
          {steps.map(({ label, icon, disabled, run }) => (
            <MenuItem key={label} icon={icon} disabled={disabled} onClick={run}>
              {label}
            </MenuItem>
          ))}
        </Menu>
      )}
    </>
  );
}
