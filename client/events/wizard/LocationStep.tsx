/*
 * Lets the user choose between a voice channel and a place described in words. The chosen type
 * decides which control appears below the cards, and changes go up to the wizard as partial forms.
 */
import { Volume2 } from 'lucide-react';
import { RadioCards } from '#ui/controls/ChoiceCards.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { type EventForm, getChosenChannel, type VoiceChannel } from './eventForm.ts';
import styles from './wizard.module.css';

type LocationStepProps = {
  form: EventForm;
  voiceChannels: readonly VoiceChannel[];
  /**
   * Belongs to the place as a whole, so the text field, the channel list or the hint about missing
   * channels shows it, depending on the type.
   */
  error: string | undefined;
  onChange(change: Partial<EventForm>): void;
};

/**
 * Switching the type sends just `locationType`. The typed location and the selected channel stay
 * in the form, and are there again if the user switches back.
 */
export function LocationStep({ form, voiceChannels, error, onChange }: LocationStepProps) {
  // Without voice channels there is no field to carry the error, so it gets a line of its own.
  // With channels, the list shows what getChosenChannel finds, and nothing is selected if it finds
  // none.
  return (
    <>
      <p>So no one gets lost on where to go.</p>
      <RadioCards
        label="Where is your event?"
        value={form.locationType}
        onChange={locationType => onChange({ locationType })}
        choices={[
          {
            value: 'Voice',
            icon: <Volume2 />,
            title: 'Voice Channel',
            hint: 'Hang out with voice, video, Screen Share and Go Live.',
          },
          {
            value: 'External',
            icon: '📍',
            title: 'Somewhere Else',
            hint: 'Text channel, external link or in-person location.',
          },
        ]}
      />
      {form.locationType === 'External' && (
        <Field
          label="Enter a location"
          className={styles.required}
          aria-required
          error={error}
          // While the user is choosing with the arrow keys, the focus has to stay on the choices.
          autoFocus={!document.activeElement?.matches('[type="radio"]:focus-visible')}
          maxLength={256}
          placeholder="Add a location, link or something."
          value={form.externalLocation}
          onChange={event => onChange({ externalLocation: event.target.value })}
        />
      )}
      {form.locationType === 'Voice' && voiceChannels.length === 0 && (
        <>
          <p className="hint">
            This server has no voice channels yet. Create one first, or pick “Somewhere Else”.
          </p>
          {error && <OutcomeLine isError text={error} />}
        </>
      )}
      {form.locationType === 'Voice' && voiceChannels.length > 0 && (
        <Select
          label="Select a channel"
          className={styles.required}
          error={error}
          value={getChosenChannel(form, voiceChannels)?.id}
          choices={voiceChannels.map(({ id, name }) => ({ value: id, text: name }))}
          onChange={channelId => onChange({ channelId })}
        />
      )}
    </>
  );
}
