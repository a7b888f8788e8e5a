import { IconButton } from '#ui/controls/IconButton.tsx';
import { Slider } from '#ui/controls/Slider.tsx';
import { TvIcon } from './TvIcon.tsx';
import styles from './tv.module.css';

type TvSoundButtonsProps = {
  /** True if the user has turned off all sound. */
  readonly deafened: boolean;
  readonly muted: boolean;
  onToggle(): void;
  /** From 0 to 100. */
  readonly volume: number;
  onVolume(volume: number): void;
};

/** The buttons change the sound of the TV on this device only. */
export function TvSoundButtons({ deafened, muted, onToggle, volume, onVolume }: TvSoundButtonsProps) {
  const isSilent = deafened || muted;
  return (
    <>
      <IconButton
        label={deafened ? 'Deafened' : muted ? 'Enable sound' : 'Mute TV'}
        kind={isSilent ? 'off' : undefined}
        aria-pressed={!isSilent}
        disabled={deafened}
        onClick={onToggle}
      >
        <TvIcon name={isSilent ? 'Muted' : 'Sound'} />
      </IconButton>
      <Slider
        label="TV volume"
        className={styles.volume}
        min={0}
        max={100}
        value={volume}
        disabled={isSilent}
        onChange={onVolume}
      />
    </>
  );
}
