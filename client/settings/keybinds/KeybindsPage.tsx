/*
 * Lists the voice shortcuts and lets the user record, clear or reset them. The Record button only
 * sets `recordingId`; an effect then starts `recordCombo` and stores the combo it reports. The
 * shortcuts live in the settings store, and the page itself remembers just which action is being
 * recorded.
 */
import { X } from 'lucide-react';
import { useEffect, useState } from 'react';
import { keybindLabelParts } from '#core/settings/keybindLabels.ts';
import { DEFAULT_KEYBINDS, KEYBIND_ACTIONS, type KeybindActionId } from '#core/settings/keybinds.ts';
import { useSettings } from '#core/settings/settings.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { SettingRow } from '#ui/rows/SettingRow.tsx';
import styles from './keybinds.module.css';
import { recordCombo, withKeybind } from './recordCombo.ts';

export function KeybindsPage() {
  const keybinds = useSettings(state => state.keybinds);
  const update = useSettings(state => state.update);
  // Holds a single id, so at most one action is recorded at a time. Null means that none is.
  const [recordingId, setRecordingId] = useState<KeybindActionId | null>(null);

  useEffect(() => {
    if (!recordingId) return;
    // What `recordCombo` returns becomes the effect's cleanup. It runs when the user cancels,
    // picks another action or leaves the page.
    return recordCombo(combo => {
      // Null means the recording ended without a combo, so the old shortcut stays. The keybinds
      // are read from the store at this moment, because the effect doesn't run again when they
      // change and would otherwise write back an older set.
      if (combo !== null)
        update({ keybinds: withKeybind(useSettings.getState().keybinds, recordingId, combo) });
      // Needed after a cancelled recording too, or the row would go on showing 'Press keys…'.
      setRecordingId(null);
    });
  }, [recordingId, update]);

  return (
    <section>
      <header className={styles.head}>
        <div className="grow">
          <h3 className="visually-hidden">Keybinds</h3>
          <p className="hint">
            Keyboard shortcuts for voice controls. They work while Quorvel is focused and you're in a voice
            channel or call. Server voice takes priority over a 1:1 call.
          </p>
        </div>
        <Button size="small" onClick={() => update({ keybinds: { ...DEFAULT_KEYBINDS } })}>
          Reset to defaults
        </Button>
      </header>
      {KEYBIND_ACTIONS.map(({ id, label, hint }) => {
        // An action without an entry is treated like one whose shortcut was cleared.
        const combo = keybinds[id] ?? '';
        const isRecording = id === recordingId;
        // Clearing stores an empty string instead of removing the entry. The button is disabled
        // while this row records, and when there is nothing to clear.
        return (
          <SettingRow key={id} title={label} hint={hint}>
            <div className={styles.keys}>
              <span role="status">
                <Combo combo={combo} isRecording={isRecording} />
              </span>
              <Button
                size="small"
                kind={isRecording ? 'warm' : undefined}
                aria-label={`${isRecording ? 'Cancel' : 'Record'} ${label}`}
                onClick={() => setRecordingId(isRecording ? null : id)}
              >
                {isRecording ? 'Cancel' : 'Record'}
              </Button>
              <IconButton
                label="Clear shortcut"
                aria-label={`Clear shortcut ${label}`}
                disabled={!combo || isRecording}
                onClick={() => update({ keybinds: { ...useSettings.getState().keybinds, [id]: '' } })}
              >
                <X className="icon-small" />
              </IconButton>
            </div>
          </SettingRow>
        );
      })}
    </section>
  );
}

function Combo({ combo, isRecording }: { combo: string; isRecording: boolean }) {
  if (isRecording) return 'Press keys… (Esc to cancel)';
  const caps = keybindLabelParts(combo);
  // The cap's text serves as the React key, which relies on a combo not showing the same cap
  // twice.
  return caps.length ? caps.map(cap => <kbd key={cap}>{cap}</kbd>) : 'Not set';
}
