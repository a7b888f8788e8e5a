/*
 * Shows buttons, switches, sliders and text fields in their various states. Looks that normally
 * need a pointer or keyboard are forced with classes such as is-hover and is-focus, so they can be
 * compared at rest. IconButtons and Buttons keep a little state for the samples that respond;
 * Fields has none and leaves its inputs uncontrolled.
 */
import { ArrowUp, Menu, MicOff, PhoneOff, Pin, Search, Users } from 'lucide-react';
import { useState } from 'react';
import { Button } from '../controls/Button.tsx';
import { CheckBox } from '../controls/CheckBox.tsx';
import { Field, TextArea } from '../controls/Field.tsx';
import { IconButton } from '../controls/IconButton.tsx';
import { Slider } from '../controls/Slider.tsx';
import { Switch } from '../controls/Switch.tsx';
import { Count } from '../marks/Count.tsx';
import { Progress } from '../marks/Progress.tsx';
import { Line, Section } from './Section.tsx';

/**
 * The switches and the check boxes each come as a pair driven by one boolean, so both looks are
 * always in view. The second of a pair shows the opposite and inverts what it reports: when it
 * reports true, the state becomes false and the first one goes off. The disabled switch is fixed
 * to on and ignores the shared state.
 */
export function IconButtons() {
  const [on, setOn] = useState(true);
  const [ticked, setTicked] = useState(true);
  const [volume, setVolume] = useState(62);
  return (
    <Section title="Icon buttons">
      <Line caption="rest · hover · on · muted · focus · off">
        <IconButton label="Pinned messages">
          <Pin />
        </IconButton>
        <IconButton label="Pinned messages" className="is-hover">
          <Pin />
        </IconButton>
        <IconButton label="Members" aria-pressed={true}>
          <Users />
        </IconButton>
        <IconButton label="Unmute" kind="off">
          <MicOff />
        </IconButton>
        <IconButton label="Search" className="is-focus">
          <Search />
        </IconButton>
        <IconButton label="Send" disabled>
          <ArrowUp />
        </IconButton>
      </Line>
      <Line caption="send · leave · counted">
        <IconButton label="Send" kind="primary">
          <ArrowUp />
        </IconButton>
        <IconButton label="Leave call" kind="end">
          <PhoneOff />
        </IconButton>
        <IconButton label="Open channels">
          <Menu />
          <Count n={2} />
        </IconButton>
      </Line>
      <Line caption="switch">
        <Switch label="Sounds" on={on} onChange={setOn} />
        <Switch label="Sounds" on={!on} onChange={value => setOn(!value)} />
        <Switch label="Sounds" on onChange={setOn} disabled />
        <CheckBox label="Remember me" checked={ticked} onChange={setTicked} />
        <CheckBox label="Remember me" checked={!ticked} onChange={value => setTicked(!value)} />
      </Line>
      <Line caption="slider · progress">
        <Slider label="Volume" value={volume} min={0} max={100} onChange={setVolume} />
        <Progress label="Uploading" done={0.44} />
      </Line>
    </Section>
  );
}

/**
 * One class for each of the first four columns, in the order of the headings rest, hover, active
 * and focus. The disabled column comes from a prop instead. Change this list and the headings
 * together, or the captions no longer fit the buttons under them.
 */
const STATES = ['', 'is-hover', 'is-active', 'is-focus'];

/**
 * Builds a grid of five kinds by five states, 25 buttons in all. The kind undefined is the default
 * look, so the row falls back to 'plain' for its key and caption.
 */
export function Buttons() {
  const [busy, setBusy] = useState(false);
  // Imitates a save that takes 2000 ms: busy goes on at once and the timer turns it off. While it
  // is on, the button receives the text 'Saving…' as its busy prop, otherwise false.
  const save = () => {
    setBusy(true);
    setTimeout(() => setBusy(false), 2000);
  };
  return (
    <Section title="Buttons" wide>
      <div className="heads">
        <span>rest</span>
        <span>hover</span>
        <span>active</span>
        <span>focus</span>
        <span>disabled</span>
      </div>
      {(['primary', undefined, 'warm', 'quiet', 'danger'] as const).map(kind => (
        <Line key={kind ?? 'plain'} caption={kind ?? 'plain'}>
          {STATES.map(state => (
            <Button key={state} kind={kind} className={state}>
              Save
            </Button>
          ))}
          <Button kind={kind} disabled>
            Save
          </Button>
        </Line>
      ))}
      <Line caption="sizes">
        <Button kind="primary" size="large">
          Sign in
        </Button>
        <Button>Copy</Button>
        <Button size="small">Invite</Button>
        <Button busy="Please wait…">Save</Button>
        <Button busy={busy && 'Saving…'} onClick={save}>
          Save for two seconds
        </Button>
      </Line>
    </Section>
  );
}

/**
 * The values given as defaultValue are only starting texts, so the fields can be edited without a
 * handler. The error is fixed too and stays whatever is typed.
 */
export const Fields = () => (
  <Section title="Fields" wide>
    <div className="kit-columns">
      <Field label="Username" placeholder="Username" />
      <Field label="Focused" defaultValue="sam" className="is-focused" />
      <Field label="Verification code" defaultValue="48 21" error="Invalid or expired code." />
      <Field
        label="Search"
        placeholder="Search channels"
        hint="Hint text sits 6 px below."
        icon={<Search className="icon-small" />}
      />
      <TextArea label="About me" placeholder="A few words" rows={2} />
      <Field label="Disabled" defaultValue="sam@example.com" disabled />
    </div>
  </Section>
);
