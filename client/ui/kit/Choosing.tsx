/*
 * Shows the controls for picking one of a few options, followed by small marks such as counts,
 * tags and live signs. Choosing owns the picked values and hands each control its value and
 * setter, so the controls work on the page.
 */
import { useState } from 'react';
import { Chip } from '../controls/Chip.tsx';
import { Segmented } from '../controls/Segmented.tsx';
import { Tabs } from '../controls/Tabs.tsx';
import { Count } from '../marks/Count.tsx';
import { Equaliser, LiveDot, SignalBars } from '../marks/LiveSigns.tsx';
import { Tag } from '../marks/Tag.tsx';
import { Line, Section } from './Section.tsx';

/**
 * The const assertion keeps 'cozy' and 'compact' as literal types, which lets the setter of the
 * density state below serve as onChange.
 */
const DENSITIES = [
  ['cozy', 'Cozy'],
  ['compact', 'Compact'],
] as const;

const TABS = [
  [
    'people',
    <>
      People <small>11</small>
    </>,
  ],
  [
    'activity',
    <>
      Activity <small>6</small>
    </>,
  ],
] as const;

/**
 * Each string is caption, key and stored value in one, so the initial filter below must match an
 * entry exactly or no chip starts out pressed.
 */
const FILTERS = ['All 9', 'Played 6', 'Watched 3'];

export function Choosing() {
  const [density, setDensity] = useState<'cozy' | 'compact'>('cozy');
  const [tab, setTab] = useState<'people' | 'activity'>('people');
  const [filter, setFilter] = useState('All 9');
  return (
    <Section title="Choosing">
      <Line caption="segments and tabs">
        <Segmented label="Message density" value={density} onChange={setDensity} choices={DENSITIES} />
      </Line>
      <Line>
        <Tabs label="Members" value={tab} onChange={setTab} tabs={TABS} />
      </Line>
      <Line caption="chips">
        {FILTERS.map(name => (
          <Chip key={name} aria-pressed={name === filter} onClick={() => setFilter(name)}>
            {name}
          </Chip>
        ))}
      </Line>
      <Line caption="marks">
        <Count n={3} />
        <Count n={12} />
        <Count n={6} calm />
        <Tag kind="live">LIVE</Tag>
        <Tag>BOT</Tag>
        <Tag kind="ok">Seen</Tag>
        <LiveDot />
        <Equaliser />
        <SignalBars lit={3} />
      </Line>
    </Section>
  );
}
