/*
 * Opens a popover with the quality settings for the camera and the shared screen, and for sharing
 * sound along with a screen. The chips show what the settings store holds. Quality changes go
 * through the talk, whose methods take resolution and frame rate together, while the switch for
 * sound writes to the settings directly. Which text and controls appear for sound depends on
 * whether this is Android, the desktop app or a browser.
 */
import { SlidersHorizontal, X } from 'lucide-react';
import type { ReactNode } from 'react';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { getDesktopBridge } from '#core/platform/desktopBridge.ts';
import { isNativeAndroid } from '#core/platform/platform.ts';
import { useSettings } from '#core/settings/settings.ts';
import type { SettingsRecord } from '#core/settings/settingsRecord.ts';
import { Chip } from '#ui/controls/Chip.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { OpenerButton } from '#ui/layers/OpenerButton.tsx';
import { Popover } from '#ui/layers/Popover.tsx';
import { nativeScreenAudioSupported } from '../capture/captureScreen.ts';
import { getTalk } from '../stores/talkOf.ts';
import type { TalkKind } from '../talk/talkState.ts';
import styles from './controls.module.css';

/**
 * Pairs of the value to save and the text to show. `as const` keeps the exact values as types, so
 * that they fit the types in `SettingsRecord`.
 */
const CAMERA_RESOLUTIONS = [
  ['480', '480p'],
  ['720', '720p'],
  ['1080', '1080p'],
] as const;
const CAMERA_FPS = [15, 30, 60] as const;
const SCREEN_RESOLUTIONS = [
  ['720', '720p'],
  ['1080', '1080p'],
  ['1440', '1440p'],
  ['source', 'Source'],
] as const;
const SCREEN_FPS = [30, 60, 120] as const;

/**
 * Turns 30 into `[30, '30 fps']`. The type parameter keeps the exact numbers, because a plain
 * `number` wouldn't be narrow enough for the settings.
 */
const getFrameRateChoices = <Rate extends number>(rates: readonly Rate[]) =>
  rates.map(rate => [rate, `${rate} fps`] as const);

type ChipsProps<Value> = {
  label: string;
  value: Value;
  choices: readonly (readonly [Value, string])[];
  onChange(value: Value): void;
};

/**
 * A row in which the chip whose value equals `value` is pressed. The texts serve as keys, so they
 * must differ within one row. The visible label is hidden from screen readers, because the
 * fieldset already has the same name.
 */
function Chips<Value extends string | number | boolean>({
  label,
  value,
  choices,
  onChange,
}: ChipsProps<Value>) {
  return (
    <fieldset className={styles.choice} aria-label={label}>
      <span aria-hidden="true">{label}</span>
      <div>
        {choices.map(([choice, text]) => (
          <Chip key={text} aria-pressed={choice === value} onClick={() => onChange(choice)}>
            {text}
          </Chip>
        ))}
      </div>
    </fieldset>
  );
}

/**
 * Settings for the resolution and frame rate of the user's camera and shared screen, and for sharing the screen's sound.
 */
export const QualityMenu = ({ talkKind }: { talkKind: TalkKind }) => (
  <OpenerButton
    label="Video & screen quality"
    panel={(at, close) => (
      <Popover
        at={at}
        label="Quality settings"
        placement={{ gap: 8, align: 'center', side: 'above' }}
        className={styles.quality}
        onClose={close}
      >
        <header>
          <h2 className="heading grow">Quality settings</h2>
          <IconButton label="Close quality settings" onClick={close}>
            <X />
          </IconButton>
        </header>
        <VideoQuality talkKind={talkKind} />
        <ScreenAudio />
      </Popover>
    )}
  >
    <SlidersHorizontal />
  </OpenerButton>
);

function VideoQuality({ talkKind }: { talkKind: TalkKind }) {
  const { cameraResolution, cameraFps, screenResolution, screenFps } = useSettings();
  // Each row changes one value and passes the other on as it is: choosing 60 fps at '720' calls
  // `setCameraQuality('720', 60)`. The result isn't awaited, so the chips change when the settings
  // do.
  const setCamera = (resolution: SettingsRecord['cameraResolution'], fps: SettingsRecord['cameraFps']) =>
    void getTalk(talkKind).setCameraQuality(resolution, fps);
  const setScreen = (resolution: SettingsRecord['screenResolution'], fps: SettingsRecord['screenFps']) =>
    void getTalk(talkKind).setScreenQuality(resolution, fps);
  return (
    <>
      <h3>Camera</h3>
      <Chips
        label="Resolution"
        value={cameraResolution}
        choices={CAMERA_RESOLUTIONS}
        onChange={resolution => setCamera(resolution, cameraFps)}
      />
      <Chips
        label="Frame rate"
        value={cameraFps}
        choices={getFrameRateChoices(CAMERA_FPS)}
        onChange={fps => setCamera(cameraResolution, fps)}
      />
      <h3>Screen share</h3>
      <Chips
        label="Resolution"
        value={screenResolution}
        choices={SCREEN_RESOLUTIONS}
        onChange={resolution => setScreen(resolution, screenFps)}
      />
      <Chips
        label="Frame rate"
        value={screenFps}
        choices={getFrameRateChoices(SCREEN_FPS)}
        onChange={fps => setScreen(screenResolution, fps)}
      />
    </>
  );
}

/**
 * Where the shared sound comes from. `oldPhone` stands for an Android device on which the check
 * for sound support failed or said no.
 */
type AudioSource = 'phone' | 'oldPhone' | 'browser' | 'app';

const AUDIO_TEXTS: Readonly<Record<AudioSource, { readonly label: string; readonly hint: ReactNode }>> = {
  phone: {
    label: 'Device audio',
    hint: 'Shares eligible game and media audio from your device. Call voices are excluded; some apps block capture. Applies to your next share.',
  },
  oldPhone: {
    label: 'Device audio',
    hint: 'Sharing device audio requires Android 10 or later. Screen video sharing is still available.',
  },
  browser: {
    label: 'Tab audio',
    hint: 'When sharing a browser tab, enable “Share tab audio” in the browser picker. Whole-screen audio is excluded.',
  },
  app: {
    label: 'App audio',
    hint: 'Shares what you play in the selected window. Call voices are excluded. Applies to your next share.',
  },
};

/**
 * Never rejects. An error counts as no support, so the user gets the explanation for `oldPhone`
 * instead of a section that stays away.
 */
async function checkPhone(): Promise<boolean> {
  try {
    return await nativeScreenAudioSupported();
  } catch (error) {
    console.warn('[screen-share] Could not check Android audio support', error);
    return false;
  }
}

/**
 * Returns which sound can be shared with a screen on this device. Null if there is none, or while
 * the phone is still checking.
 */
function useAudioSource(): AudioSource | null {
  // Called before the platform is tested, because hooks must run in the same order on each render.
  // Elsewhere than on Android the key is null.
  const { data: isOnPhone } = useLoaded(isNativeAndroid ? 'phone' : null, { load: checkPhone });
  if (isNativeAndroid) {
    // Undefined means that there is no answer yet, which must not be mistaken for false, or the
    // text for old phones would flash up.
    if (isOnPhone === undefined) return null;
    return isOnPhone ? 'phone' : 'oldPhone';
  }
  const { platform, appAudio } = getDesktopBridge();
  // In the desktop app, only Windows with `appAudio` has a source. Other desktop platforms get
  // null, because `platform` is set there and the browser case requires it to be undefined.
  if (platform === 'win32' && appAudio) return 'app';
  const isBrowser = platform === undefined && typeof navigator.mediaDevices?.getDisplayMedia === 'function';
  return isBrowser ? 'browser' : null;
}

const ON_OFF = [
  [true, 'On'],
  [false, 'Off'],
] as const;

function ScreenAudio() {
  const source = useAudioSource();
  // One setting serves all sources, so its name doesn't mean that it only applies to the desktop
  // app.
  const isShared = useSettings(state => state.shareAppAudio);
  if (!source) return null;
  const { label, hint } = AUDIO_TEXTS[source];
  return (
    <>
      <hr />
      {source === 'oldPhone' ? (
        <h3>{label}</h3>
      ) : (
        <Chips
          label={label}
          value={isShared}
          choices={ON_OFF}
          onChange={shareAppAudio => useSettings.getState().update({ shareAppAudio })}
        />
      )}
      <p>{hint}</p>
    </>
  );
}
