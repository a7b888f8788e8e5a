/*
 * Draws the menu for one person in a talk: an entry for their shared screen if there is one,
 * volume sliders and two check items. The check marks and slider values are read from
 * `useSettings`, so the menu has no state of its own to keep in step. Presses go to store actions,
 * and a moved slider goes to the talk that `getTalk` returns for `talkKind`. The same kind sets
 * how far the slider reaches.
 */
import { Check, Monitor, MonitorOff, VideoOff, VolumeX } from 'lucide-react';
import { useSettings } from '#core/settings/settings.ts';
import { Slider } from '#ui/controls/Slider.tsx';
import { Popover } from '#ui/layers/Popover.tsx';
import { AT_POINT } from '#ui/layers/placement.ts';
import { RowItem } from '#ui/rows/RowItem.tsx';
import { streamVolumeKey } from './playback/volumes.ts';
import { getTalk } from './stores/talkOf.ts';
import type { TalkKind } from './talk/talkState.ts';
import styles from './userMenu.module.css';

/**
 * `CallStage` keeps this object in state while the menu is open, so `isWatched` and `hasStream`
 * are values from the moment of opening. The check marks, in contrast, follow the settings live.
 */
export type UserMenuTarget = {
  readonly x: number;
  readonly y: number;
  readonly userId: string;
  readonly name: string;
  /** Set if the menu was opened from the tile of a shared screen. */
  readonly screen?: { readonly isWatched: boolean; onToggle(): void };
  /** True if they are sharing a screen. Its sound has a separate volume. */
  readonly hasStream?: boolean;
};

type UserMenuProps = {
  talkKind: TalkKind;
  target: UserMenuTarget;
  onClose(): void;
};

/** The maximum volume. In a channel, voices can be made louder than they arrive. */
const MAX_VOLUME: Readonly<Record<TalkKind, number>> = { direct: 1, voice: 2 };

/** Menu that changes how the user hears and sees someone in a talk. Only affects this device. */
export function UserMenu({ talkKind, target, onClose }: UserMenuProps) {
  const { userId, name, screen, hasStream } = target;
  const isMuted = useSettings(state => state.mutedUsers.includes(userId));
  const isHidden = useSettings(state => state.hiddenVideoUsers.includes(userId));
  return (
    <Popover at={target} label={name} placement={AT_POINT} className={styles.menu} onClose={onClose}>
      <h2 className="heading truncate">{name}</h2>
      {screen && (
        <>
          <RowItem
            icon={screen.isWatched ? <MonitorOff /> : <Monitor />}
            onClick={() => {
              // Closing is part of this action: `isWatched` in the open menu doesn't change, so
              // the entry would go on offering what was just done.
              screen.onToggle();
              onClose();
            }}
          >
            {screen.isWatched ? 'Stop watching' : 'Watch screen'}
          </RowItem>
          <hr />
        </>
      )}
      <Volume talkKind={talkKind} label="User Volume" volumeKey={userId} />
      {hasStream && <Volume talkKind={talkKind} label="Stream Volume" volumeKey={streamVolumeKey(userId)} />}
      <hr />
      <RowItem
        role="menuitemcheckbox"
        aria-checked={isMuted}
        icon={<VolumeX />}
        end={isMuted && <Check />}
        onClick={() => useSettings.getState().toggleUserMute(userId)}
      >
        Mute
      </RowItem>
      <RowItem
        role="menuitemcheckbox"
        aria-checked={isHidden}
        icon={<VideoOff />}
        end={isHidden && <Check />}
        onClick={() => useSettings.getState().toggleUserVideo(userId)}
      >
        Disable Video
      </RowItem>
    </Popover>
  );
}

type VolumeProps = {
  talkKind: TalkKind;
  label: string;
  volumeKey: string;
};

function Volume({ talkKind, label, volumeKey }: VolumeProps) {
  const loudest = MAX_VOLUME[talkKind];
  // Without a stored volume, the person is heard at 1. The limit applies to what is shown, not to
  // what is stored: a stored 1.5 gives 1 in a direct call and 1.5 in a channel.
  const volume = useSettings(state => Math.min(loudest, state.userVolumes[volumeKey] ?? 1));
  // Rounded because of fractions such as 0.29 * 100, which gives 28.999999999999996 and should
  // read "29%".
  const percent = `${Math.round(volume * 100)}%`;
  return (
    <div className={styles.volume}>
      <span aria-hidden="true">{label}</span>
      <output aria-hidden="true">{percent}</output>
      <Slider
        label={label}
        min={0}
        max={loudest}
        step={0.01}
        value={volume}
        aria-valuetext={percent}
        onChange={value => getTalk(talkKind).setUserVolume(volumeKey, value)}
      />
    </div>
  );
}
