/*
 * Shows a date field, file pickers, a table and a list that can be put in order, each with sample
 * data. The components hold the picked day, file, table state or order, and pass them down with
 * callbacks. The table is described by COLUMNS, which tells for each column how to draw a cell
 * and, where wanted, what to sort by; Tables then only chooses which rows to hand over.
 */
import { Ban, Hash, Pencil, Trash2 } from 'lucide-react';
import { useState } from 'react';
import { Button } from '../controls/Button.tsx';
import { DateField } from '../controls/dates/DateField.tsx';
import { FilePicker } from '../controls/files/FilePicker.tsx';
import { IconButton } from '../controls/IconButton.tsx';
import { Segmented } from '../controls/Segmented.tsx';
import { Tag } from '../marks/Tag.tsx';
import { EmptyHint } from '../notices/EmptyHint.tsx';
import { Avatar } from '../people/Avatar.tsx';
import { ReorderList } from '../rows/reorder/ReorderList.tsx';
import { moveItem } from '../rows/reorder/reorder.ts';
import { type Column, Table } from '../rows/table/Table.tsx';
import { ada, jonas, kofi, maya, picture, theo } from './people.ts';
import { Section } from './Section.tsx';

/**
 * Both dates are written as year, month and day. Today is fixed rather than read from the clock,
 * so the sample looks the same whenever it is opened.
 */
export function Moments() {
  const [day, setDay] = useState('2027-01-02');
  return (
    <Section title="Dates">
      <DateField label="Start Date" value={day} today="2027-01-02" onChange={setDay} />
    </Section>
  );
}

/**
 * Only the sound picker keeps a file, whose name is shown until it is removed. The others have
 * callbacks that do nothing, because their preview, progress and error are fixed.
 */
export function Files() {
  const [file, setFile] = useState<File>();
  return (
    <Section title="Files" wide>
      <div className="kit-columns">
        <FilePicker
          label="Cover Image"
          button="Change Cover Image"
          hint="We recommend an image that's at least 800px wide and 320px tall."
          accept="image/*"
          preview={picture('reading-corner.webp')}
          onPick={() => undefined}
          onRemove={() => undefined}
        />
        <FilePicker
          label="Sound"
          button="Choose a sound"
          hint="Up to 5 MB."
          accept="audio/*"
          name={file?.name}
          onPick={setFile}
          onRemove={() => setFile(undefined)}
        />
        <FilePicker
          label="While it uploads"
          button="Change icon"
          accept="image/*"
          preview={picture('lamp.webp')}
          progress={0.62}
          onPick={() => undefined}
        />
        <FilePicker
          label="Failed"
          button="Choose a file"
          accept="audio/*"
          error="Upload failed. Please try again."
          onPick={() => undefined}
        />
      </div>
    </Section>
  );
}

/**
 * Sample rows that cover the cases the cells distinguish: another status than Online, no devices,
 * a number with two digits and a missing joining date. Date.UTC counts months from zero, so (2025,
 * 2, 4) is 4 March 2025.
 */
const ACCOUNTS = [
  { person: maya, status: 'Online', devices: 2, joined: Date.UTC(2025, 2, 4) },
  { person: jonas, status: 'Online', devices: 1, joined: Date.UTC(2026, 11, 29) },
  { person: ada, status: 'Disabled', devices: 0, joined: Date.UTC(2024, 7, 19) },
  { person: kofi, status: 'Online', devices: 11, joined: undefined },
  { person: theo, status: 'Offline', devices: 3, joined: Date.UTC(2025, 10, 1) },
];
/**
 * Derived from the rows, so a new field there is known to the columns at once. Because one row
 * lacks a date, joined is a number or undefined.
 */
type Account = (typeof ACCOUNTS)[number];

/**
 * Formats in UTC because the dates are made as midnight UTC. In local time, 4 March would read as
 * 3 March anywhere west of Greenwich. The undefined locale takes the language of the browser.
 */
const date = new Intl.DateTimeFormat(undefined, { dateStyle: 'medium', timeZone: 'UTC' });

/**
 * The tuple type demands at least one column, so an empty list doesn't compile. Status is the one
 * column without sortBy.
 */
const COLUMNS: readonly [Column<Account>, ...Column<Account>[]] = [
  {
    id: 'account',
    title: 'Account',
    // Sorting needs a plain value, since the cell is an element with an avatar and a name.
    sortBy: ({ person }) => person.name,
    cell: ({ person }) => (
      <span className="row">
        <Avatar {...person} size={32} /> {person.name}
      </span>
    ),
  },
  {
    id: 'status',
    title: 'Status',
    cell: ({ status }) => <Tag kind={status === 'Online' ? 'ok' : undefined}>{status}</Tag>,
  },
  { id: 'devices', title: 'Devices', isNumber: true, sortBy: row => row.devices, cell: row => row.devices },
  {
    id: 'joined',
    title: 'Joined',
    isExtra: true,
    // Sorts by the timestamp and not by the formatted text, which would order dates by their
    // spelling. The row without a date gives undefined here.
    sortBy: row => row.joined,
    cell: row => (row.joined ? date.format(row.joined) : 'Invited'),
  },
];

/**
 * The values must match the load state in Tables, where each one selects what the table receives
 * as rows.
 */
const LOADS = [
  ['full', 'Rows'],
  ['loading', 'Loading'],
  ['empty', 'Empty'],
] as const;

/**
 * The table tells its situations apart by rows alone: 'full' passes the accounts, 'empty' an array
 * without entries and 'loading' undefined. Keep the last two distinct, or loading and empty would
 * look the same.
 */
export function Tables() {
  const [load, setLoad] = useState<'full' | 'loading' | 'empty'>('full');
  return (
    <Section title="Table" wide>
      <Segmented label="Rows" value={load} onChange={setLoad} choices={LOADS} />
      <div className="stack">
        <Table
          label="Accounts"
          columns={COLUMNS}
          rows={load === 'full' ? ACCOUNTS : load === 'empty' ? [] : undefined}
          getId={({ person }) => person.id}
          selected="Ada"
          actions={({ person }) => (
            <>
              <IconButton label={`Edit ${person.name}`}>
                <Pencil className="icon-small" />
              </IconButton>
              <IconButton label={`Disable ${person.name}`}>
                <Ban className="icon-small" />
              </IconButton>
            </>
          )}
          empty={
            <EmptyHint emoji="🔍" text="Nobody by that name.">
              <Button>Show all</Button>
            </EmptyHint>
          }
        />
      </div>
    </Section>
  );
}

const CHANNELS = [
  { id: '1', name: 'the-sofa', topic: 'Feet up. Anything goes.' },
  { id: '2', name: 'kitchen-table', topic: '' },
  { id: '3', name: 'films', topic: '' },
  { id: '4', name: 'bot-corner', topic: 'Beep.' },
  { id: '5', name: 'plans', topic: '' },
];

/**
 * ReorderList reports a move as two positions, and the new order is stored here and passed back as
 * items. The positions refer to the list of the current render, so moveItem has to work on that
 * same list. The function given as children receives a handle and must place it in the row. A
 * topic is drawn only if there is one.
 */
export function Orders() {
  // The ids identify the rows, so they must stay unique and go along with their channel when it
  // moves.
  const [channels, setChannels] = useState<readonly (typeof CHANNELS)[number][]>(CHANNELS);
  return (
    <Section title="Putting in order">
      <ReorderList
        label="Channels"
        items={channels}
        getId={({ id }) => id}
        getName={({ name }) => name}
        onMove={(from, to) => setChannels(moveItem(channels, from, to))}
      >
        {({ name, topic }, handle) => (
          <div className="row">
            {handle}
            <Hash className="icon-small" />
            <span className="grow">
              {name}
              {topic && <p className="hint">{topic}</p>}
            </span>
            <IconButton label={`Delete ${name}`}>
              <Trash2 className="icon-small" />
            </IconButton>
          </div>
        )}
      </ReorderList>
    </Section>
  );
}
