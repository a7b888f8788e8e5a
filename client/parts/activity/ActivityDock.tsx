/*
 * Renders a button with the current game or track and its sharing state, which toggles a popover
 * with the sharing options. `ActivityDock` mounts `Dock` only while there is a game or Spotify
 * activity, so an open popover goes away when both end. `Dock` works out whether the game is
 * hidden and hands that to `Options`, whose switch acts on the same settings store that `Dock`
 * reads.
 */
import { Activity, X } from 'lucide-react';
import { useState } from 'react';
import { useActivitySharing } from '#core/people/activity/activitySharing.ts';
import { isShared } from '#core/people/activity/sharedActivity.ts';
import { useSettings } from '#core/settings/settings.ts';
import { GameIcon } from '#parts/games/GameIcon.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Popover } from '#ui/layers/Popover.tsx';
import { SwitchRow } from '#ui/rows/SettingRow.tsx';
import { ActivitySharingControls } from './ActivitySharingControls.tsx';
import styles from './activity.module.css';
import { getSharingText } from './sharingText.ts';

/** Shows what the user is playing or listening to, and who can see it. Renders nothing if there is no activity. */
export default function ActivityDock() {
  const isBusy = useActivitySharing(({ game, spotify }) => game !== null || spotify !== null);
  return isBusy && <Dock />;
}

function Dock() {
  const { game, spotify, sharing, ready, error } = useActivitySharing();
  // Only a game can be hidden. With Spotify alone, `game` is null and this is false.
  const isHidden = useSettings(({ hiddenActivities }) => game !== null && hiddenActivities.includes(game));
  // Holds the button element rather than a boolean, because the popover is placed against it and
  // measures it. Null means closed.
  const [openAt, setOpenAt] = useState<Element | null>(null);
  // Until the preferences are ready this is false whatever `sharing` holds, so the game icon is
  // drawn as local only.
  const isOn = ready && isShared(sharing);
  return (
    <>
      <button
        type="button"
        className={styles.dock}
        title="Activity sharing options"
        aria-haspopup="dialog"
        aria-expanded={openAt !== null}
        onClick={event => setOpenAt(openAt ? null : event.currentTarget)}
      >
        {game ? (
          <GameIcon game={game} size={46} localOnly={!isOn || isHidden} />
        ) : (
          <Activity className="icon-large" />
        )}
        <span className="grow">
          <b className="truncate">{game ?? spotify?.title ?? 'Activity sharing'}</b>
          <small className="truncate">
            {getSharingText({ hasFailed: error !== null, ready, isOn, isHidden, game, spotify })}
          </small>
        </span>
      </button>
      {openAt && <Options at={openAt} isHidden={isHidden} onClose={() => setOpenAt(null)} />}
    </>
  );
}

type OptionsProps = {
  at: Element;
  isHidden: boolean;
  onClose(): void;
};

/**
 * The popover opens above the button, so its height is limited by the button's distance from the
 * top of the window: a button at 700 pixels leaves 644.
 */
function Options({ at, isHidden, onClose }: OptionsProps) {
  const { game, spotify } = useActivitySharing();
  return (
    <Popover
      at={at}
      label="Activity sharing"
      className={styles.options}
      placement={{ gap: 8, align: 'start', side: 'above' }}
      focusFirst="button"
      // Leaves room for the title bar.
      maxHeight={at.getBoundingClientRect().top - 56}
      onClose={onClose}
    >
      <header>
        <h2 className="heading grow">Activity sharing</h2>
        <IconButton label="Close activity sharing" onClick={onClose}>
          <X />
        </IconButton>
      </header>
      <ActivitySharingControls />
      {game && (
        <SwitchRow
          title={`Share ${game}`}
          on={!isHidden}
          onChange={() => useSettings.getState().toggleHiddenActivity(game)}
        />
      )}
      {spotify && <p>Spotify: {[spotify.title, spotify.artist].filter(Boolean).join(' · ')}</p>}
    </Popover>
  );
}
