/*
 * Lets the user choose which events notify them and how loud the sounds are. Nearly all rows read
 * and write the shared settings directly, so a change counts at once and there is no save step.
 * Push notifications and the ringtone keep their own state outside these settings. The `sounds`
 * setting also decides what is visible: without it, both the volume slider and the ringtone
 * section disappear.
 */
import { getDesktopBridge } from '#core/platform/desktopBridge.ts';
import { useSettings } from '#core/settings/settings.ts';
import { sounds } from '#core/sounds/sounds.ts';
import { Select } from '#ui/controls/lists/Select.tsx';
import { Slider } from '#ui/controls/Slider.tsx';
import { SettingRow } from '#ui/rows/SettingRow.tsx';
import { SettingSwitch } from '../SettingFields.tsx';
import { Ringtone, type useRingtonePick } from './Ringtone.tsx';
import { WebPushRow } from './WebPushRow.tsx';

/**
 * The caller owns the state of the ringtone pick and passes it in. The ringtone section unmounts
 * when sounds are turned off, so a pick that is still running, or its error, would be lost if the
 * section held that state itself.
 */
export function NotificationsPage({ ringtone }: { ringtone: ReturnType<typeof useRingtonePick> }) {
  // The whole object is kept as well as the two fields below, because the rows also read `sounds`
  // and `botNotifications` from it.
  const settings = useSettings();
  // The volume is a fraction from 0 to 1 in steps of 0.05, and only its title shows percent.
  // Rounding matters there: 0.55 * 100 gives 55.00000000000001 in floating point, which is shown
  // as 55%.
  const { update, soundVolume } = settings;
  // The slider saves on each change but plays its sound on release, so a drag doesn't play one
  // sound per step. Tab is left out because its key-up lands on the slider when the focus arrives
  // there.
  return (
    <>
      <WebPushRow />
      <section>
        <SettingSwitch field="sounds" title="Notification sounds" />
        {settings.sounds && (
          <SettingRow title={`Sound volume — ${Math.round(soundVolume * 100)}%`}>
            <Slider
              label="Sound volume"
              min={0}
              max={1}
              step={0.05}
              value={soundVolume}
              onChange={volume => update({ soundVolume: volume })}
              // Plays a sound even if the volume hasn't changed, because users want to hear how loud it is.
              onPointerUp={sounds.notify}
              onKeyUp={({ key }) => key !== 'Tab' && sounds.notify()}
            />
          </SettingRow>
        )}
        {getDesktopBridge().notifications && (
          <SettingSwitch field="desktopNotifications" title="Desktop notifications" />
        )}
      </section>
      <section>
        <h3 className="heading">Friends & activity</h3>
        <p className="hint">
          Control these in-app banners and their desktop alerts on this device. Friends coming online never
          play a sound.
        </p>
        <SettingSwitch
          field="gameActivityNotifications"
          title="Friend game activity"
          label="Friend game activity notifications"
          hint="Silent alerts when a friend starts a game you also play. Turning this off keeps their activity visible in profiles."
        />
        <SettingSwitch
          field="buzzNotifications"
          title="Buzz nudges"
          label="Buzz nudge notifications"
          hint="Turns off incoming Buzz banners, sound and window shake. Message and call alerts are unchanged."
        />
      </section>
      <section>
        <SettingSwitch
          field="notifyMentionsOnly"
          title="Only notify for mentions & DMs"
          label="Only notify for mentions and DMs"
        />
        <SettingSwitch
          field="reactionNotifications"
          title="Reaction notifications"
          label="Notify when someone reacts to your message"
        />
        <SettingSwitch field="groupNotifications" title="Group burst notifications" />
        <SettingRow
          title="Bot channels (e.g. free games)"
          hint="The free-game bot can post several deals at once. “Digest” rolls a burst into a single notification so it never spams you."
        >
          <Select
            aria-label="Bot channels (e.g. free games)"
            value={settings.botNotifications}
            onChange={botNotifications => update({ botNotifications })}
            choices={[
              { value: 'digest', text: 'Digest — one summary per batch' },
              { value: 'all', text: 'All — notify for every post' },
              { value: 'off', text: 'Off — badge only, no toast or sound' },
            ]}
          />
        </SettingRow>
      </section>
      {settings.sounds && <Ringtone picking={ringtone} />}
    </>
  );
}
