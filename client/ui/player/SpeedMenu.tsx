/*
 * Shows the current speed on a button that opens a menu of fixed choices. The parent owns the
 * speed and learns of a choice through `onSpeed`.
 */
import { useState } from 'react';
import { IconButton } from '../controls/IconButton.tsx';
import { Menu, MenuItem } from '../layers/Menu.tsx';

/**
 * A speed outside this list still shows on the button, but no item is checked.
 */
const SPEEDS = [0.5, 0.75, 1, 1.25, 1.5, 2];

type SpeedMenuProps = {
  speed: number;
  onSpeed(speed: number): void;
};

export function SpeedMenu({ speed, onSpeed }: SpeedMenuProps) {
  // Both the open state and the element passed to the menu: undefined means closed.
  const [at, setAt] = useState<Element>();
  return (
    <>
      <IconButton
        label="Speed"
        className="speed"
        aria-haspopup="menu"
        aria-expanded={at !== undefined}
        onClick={({ currentTarget }) => setAt(at ? undefined : currentTarget)}
      >
        {speed}×
      </IconButton>
      {at && (
        <Menu at={at} label="Speed" onClose={() => setAt(undefined)}>
          {SPEEDS.map(choice => (
            <MenuItem
              key={choice}
              role="menuitemradio"
              aria-checked={choice === speed}
              onClick={() => onSpeed(choice)}
            >
              {choice}×
            </MenuItem>
          ))}
        </Menu>
      )}
    </>
  );
}
