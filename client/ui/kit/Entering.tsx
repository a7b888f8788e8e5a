/*
 * Shows the richer inputs in use: fields with extras, selects, colour choice, setting rows, radio
 * cards and a long row of tabs. Each component holds the values of its own samples and passes them
 * down with their setters, so nothing is shared between sections except the option lists at module
 * level. Where two controls in a section use the same state, a change in one shows in the other.
 */
import { Bell, BellOff, Flame, Hash, MapPin, Moon, Search, Volume2 } from 'lucide-react';
import { useState } from 'react';
import { RadioCards } from '../controls/ChoiceCards.tsx';
import { ColorPanel } from '../controls/colors/ColorPicker.tsx';
import { Swatches } from '../controls/colors/Swatches.tsx';
import { Field, TextArea } from '../controls/Field.tsx';
import { Select } from '../controls/lists/Select.tsx';
import { NumberField } from '../controls/NumberField.tsx';
import { PasswordField } from '../controls/PasswordField.tsx';
import { Segmented } from '../controls/Segmented.tsx';
import { Slider } from '../controls/Slider.tsx';
import { Tabs } from '../controls/Tabs.tsx';
import { SettingRow, SwitchRow } from '../rows/SettingRow.tsx';
import { Section } from './Section.tsx';

/**
 * Two groups of choices for the channel selects, covering a plain entry, one with a hint and a
 * disabled one. The const assertion keeps each value as a literal type, so the channel state below
 * has to name the same five values, the disabled 'bots' included.
 */
const CHANNELS = [
  {
    group: 'Conversations',
    choices: [
      { value: 'sofa', text: 'the-sofa', icon: <Hash /> },
      { value: 'kitchen', text: 'kitchen-table', icon: <Hash />, hint: '3 new' },
      { value: 'bots', text: 'bot-corner', icon: <Hash />, disabled: true },
    ],
  },
  {
    group: 'Hang out',
    choices: [
      { value: 'fire', text: 'Fireplace', icon: <Flame /> },
      { value: 'night', text: 'Night Lounge', icon: <Moon /> },
    ],
  },
] as const;

/**
 * The text doubles as the value. These values are typed as plain strings, so a misspelt starting
 * value elsewhere would not be caught by the compiler.
 */
const REPEATS = ['Does not repeat', 'Weekly', 'Every other week', 'Monthly', 'Annually', 'Every weekday'].map(
  text => ({ value: text, text }),
);

/**
 * Each input is controlled, apart from the password field, which starts from a default and keeps
 * its own text. The last select shows a fixed channel and is disabled, so the channel state
 * doesn't affect it.
 */
export function MoreFields() {
  const [search, setSearch] = useState('lamp');
  const [name, setName] = useState('The Back Porch');
  const [about, setAbout] = useState('The one with the lighthouse. Blankets are in the blue basket.');
  const [channel, setChannel] = useState<'sofa' | 'kitchen' | 'bots' | 'fire' | 'night'>('night');
  // Starts undefined so that the frequency select shows its placeholder and its error. The small
  // sort select uses the same state, so a choice in either one fills both and removes the error.
  const [repeat, setRepeat] = useState<string>();
  // The starting value has to lie within the limits given to the field, 5 to 120.
  const [minutes, setMinutes] = useState(10);
  return (
    <Section title="More fields" wide>
      <div className="kit-columns">
        <Field
          label="Search, with a cross"
          icon={<Search className="icon-small" />}
          value={search}
          onChange={event => setSearch(event.target.value)}
          onClear={() => setSearch('')}
        />
        <PasswordField label="Password" defaultValue="porchlight" />
        <Field
          label="Counted"
          hint="Everyone can see it."
          value={name}
          maxLength={64}
          counted
          onChange={event => setName(event.target.value)}
        />
        <NumberField label="Number" value={minutes} min={5} max={120} onChange={setMinutes} />
        <Select label="Select a channel" value={channel} choices={CHANNELS} onChange={setChannel} />
        <Select
          label="Event Frequency"
          placeholder="Choose one"
          value={repeat}
          choices={REPEATS}
          onChange={setRepeat}
          error={repeat ? undefined : 'Please choose how often.'}
        />
        <TextArea
          label="Description"
          rows={2}
          value={about}
          maxLength={200}
          counted
          onChange={event => setAbout(event.target.value)}
        />
        <Select
          aria-label="Event sort"
          lead="Sort"
          size="small"
          value={repeat}
          choices={REPEATS}
          onChange={setRepeat}
        />
        <Select label="Disabled" value="sofa" choices={CHANNELS} onChange={setChannel} disabled />
      </div>
    </Section>
  );
}

const ACCENTS = ['#6d5cff', '#3ba55d', '#e23b3b', '#e2a23b', '#a23be2', '#3bc9e2', '#e23b9a'];

/**
 * The swatches and the panel edit one color, so each follows the other. The starting color is not
 * among ACCENTS, which shows the swatches with a value outside their list.
 */
export function Colors() {
  const [color, setColor] = useState('#ff8552');
  return (
    <Section title="Choosing a color">
      <Swatches
        label="Accent color"
        colors={ACCENTS}
        value={color}
        onChange={setColor}
        custom="Custom accent color"
      />
      <div className="stack">
        <ColorPanel label="Custom accent color" value={color} onChange={setColor} />
      </div>
    </Section>
  );
}

/**
 * Pairs of value and label, where the label is an icon instead of text. The values must stay the
 * same as in the sounds state below.
 */
const SOUNDS = [
  ['all', <Bell key="all" className="icon-small" />],
  ['none', <BellOff key="none" className="icon-small" />],
] as const;

/**
 * Each row takes a different control at its end. The second switch row is fixed to off and
 * disabled, so it doesn't follow the first although both name the same setter. The font size is
 * passed twice, as the number 14 for the slider and as the text "14px" to show.
 */
export function SettingRows() {
  const [on, setOn] = useState(true);
  const [size, setSize] = useState(14);
  const [sounds, setSounds] = useState<'all' | 'none'>('all');
  // Has to equal a value in REPEATS. It is separate from the state of the same name in MoreFields,
  // so the two sections don't affect each other.
  const [repeat, setRepeat] = useState('Weekly');
  return (
    <Section title="Settings" wide>
      <SwitchRow
        title="Noise suppression"
        hint="Keeps the kettle out of your voice."
        on={on}
        onChange={setOn}
      />
      <SwitchRow title="Not available here" on={false} onChange={setOn} disabled />
      <SettingRow title="Font size">
        <Slider label="Font size" value={size} min={12} max={20} text={`${size}px`} onChange={setSize} />
      </SettingRow>
      <SettingRow title="Sounds">
        <Segmented label="Sounds" value={sounds} onChange={setSounds} choices={SOUNDS} />
      </SettingRow>
      <SettingRow title="Reminder" hint="How often you hear about it.">
        <Select aria-label="Reminder" size="small" value={repeat} choices={REPEATS} onChange={setRepeat} />
      </SettingRow>
    </Section>
  );
}

/**
 * Turns each name into a pair of value and label, here the same text. The const assertion makes it
 * a tuple of two; without it the result would be an array of unknown length. Nine entries make the
 * tabs long.
 */
const PAGES = [
  'Style',
  'Body & outfit',
  'Colours',
  'Wear',
  'Hold',
  'Motion',
  'Effects',
  'Name tag',
  'Pet',
].map(page => [page, page] as const);

/**
 * The cards choose between two literal values, which the compiler checks against the state. The
 * page is a plain string, so its starting value must be kept in step with PAGES by hand.
 */
export function ChoiceCards() {
  const [where, setWhere] = useState<'voice' | 'else'>('voice');
  const [page, setPage] = useState('Colours');
  return (
    <Section title="Cards and long tabs">
      <RadioCards
        label="Where is your event?"
        value={where}
        onChange={setWhere}
        choices={[
          {
            value: 'voice',
            title: 'Voice Channel',
            hint: 'Hang out with voice, video and Go Live.',
            icon: <Volume2 />,
          },
          { value: 'else', title: 'Somewhere Else', hint: 'Text channel or in person.', icon: <MapPin /> },
        ]}
      />
      <Tabs label="Character pages" value={page} onChange={setPage} tabs={PAGES} />
    </Section>
  );
}
