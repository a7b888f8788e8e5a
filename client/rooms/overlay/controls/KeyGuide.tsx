/*
 * Opens a popover that lists the room's shortcuts from two sources: the fixed entries in KEYS and
 * the emote slots, which are read again whenever the panel renders. It only describes the keys.
 */
import { Keyboard } from 'lucide-react';
import { OpenerButton } from '#ui/layers/OpenerButton.tsx';
import { Popover } from '#ui/layers/Popover.tsx';
import { getEmoteSlots } from './emoteSlots.ts';
import styles from './keys.module.css';
import { ABOVE_FOOT } from './panelPositions.ts';

/**
 * Pairs of keys and what they do. The first string is split at its spaces into one key cap per
 * part, so 'W A S D' gives four caps. It also identifies the row for React, so it must be unique.
 * V and Q are handled in useRoomKeys, which has to change together with this list.
 */
const KEYS = [
  ['W A S D', 'Move'],
  ['E', 'Sit or stand'],
  ['V', 'First person view'],
  ['Alt', 'Release or capture mouse'],
  ['Q', 'Open tablet · Esc returns'],
] as const;

/** Opens a list of the room's keyboard shortcuts. */
export const KeyGuide = () => (
  <OpenerButton
    label="Keyboard guide"
    panel={(at, close) => (
      <Popover
        at={at}
        label="Room keyboard guide"
        placement={ABOVE_FOOT}
        className={`glass ${styles.keys}`}
        onClose={close}
      >
        <p>Click the room first. Shortcuts do not run while typing or using a panel.</p>
        <dl>
          {KEYS.map(([keys, does]) => (
            <div key={keys}>
              <dt>
                {keys.split(' ').map(key => (
                  <kbd key={key}>{key}</kbd>
                ))}
              </dt>
              <dd>{does}</dd>
            </div>
          ))}
        </dl>
        <ul>
          {getEmoteSlots().map(({ id, key, emoji, label }) => (
            <li key={id}>
              <kbd>{key}</kbd>
              <span>{emoji}</span>
              {label}
            </li>
          ))}
        </ul>
        <p>
          Emote slots are chosen in Settings → 3D Character → Motion. Assigned voice shortcuts take priority.
        </p>
      </Popover>
    )}
  >
    <Keyboard />
  </OpenerButton>
);
