/*
 * Lists the modes from `SUGGESTION_ALERT_MODES` as a radio group in a menu, with a check mark at
 * the mode in use. A click writes the id of the mode to the settings store, and the subscription
 * to that same store moves the mark, so the menu keeps no state of its own.
 */
import { Check } from 'lucide-react';
import type { ScreenProps } from '#core/navigation/screens.ts';
import { useSettings } from '#core/settings/settings.ts';
import { SUGGESTION_ALERT_MODES } from '#core/suggestions/suggestionRules.ts';
import { Menu, MenuItem } from '#ui/layers/Menu.tsx';
import styles from './dialogs.module.css';

type SuggestionAlertsMenuProps = ScreenProps['suggestionAlerts'];

/** Sets how many notifications the user gets about ideas. */
export default function SuggestionAlertsMenu({ x, y, onClose }: SuggestionAlertsMenuProps) {
  // Holds the id of a mode. An id that is not in the list would leave every entry unchecked.
  const current = useSettings(state => state.suggestionAlerts);
  return (
    <Menu shielding at={{ x, y }} label="Suggestion alerts" onClose={onClose}>
      <div className="section-label">Suggestion alerts</div>
      {SUGGESTION_ALERT_MODES.map(({ id, label, hint }) => (
        <MenuItem
          key={id}
          role="menuitemradio"
          aria-checked={id === current}
          className={styles.mode}
          end={id === current && <Check className="icon-small" />}
          onClick={() => useSettings.getState().update({ suggestionAlerts: id })}
        >
          <b>{label}</b>
          <small>{hint}</small>
        </MenuItem>
      ))}
    </Menu>
  );
}
