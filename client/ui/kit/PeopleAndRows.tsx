/*
 * Shows avatars, status marks, place icons and list rows in fixed states, side by side. The people
 * come from shared sample records that are spread into `Avatar`, so one record supplies the name,
 * colour and picture at each size. The only state is whether the list of rows is unfolded; the
 * rest is constant markup.
 */
import { BellOff, Hash } from 'lucide-react';
import { useState } from 'react';
import { Count } from '../marks/Count.tsx';
import { Avatar } from '../people/Avatar.tsx';
import { Faces } from '../people/Faces.tsx';
import { SquareIcon } from '../people/SquareIcon.tsx';
import { StatusDot } from '../people/StatusDot.tsx';
import { RowItem } from '../rows/RowItem.tsx';
import { FoldingLabel } from '../rows/SectionLabel.tsx';
import { ada, ines, jonas, kofi, luca, maya, noor, picture, sam, theo } from './people.ts';
import { Line, Section } from './Section.tsx';

/**
 * The numbers in the size list are also the React keys, so each size may appear there once. Of the
 * places, the first has a picture and the other two have just a colour, which shows both forms of
 * the icon.
 */
export const People = () => (
  <Section title="People and places">
    <Line caption="online · idle · busy · offline · speaking">
      <Avatar {...maya} size={44}>
        <StatusDot status="online" label="Online" />
      </Avatar>
      <Avatar {...jonas} size={44}>
        <StatusDot status="idle" label="Idle" />
      </Avatar>
      <Avatar {...noor} size={44}>
        <StatusDot status="dnd" label="Busy" />
      </Avatar>
      <Avatar {...ada} size={44}>
        <StatusDot status="offline" label="Offline" />
      </Avatar>
      <Avatar {...theo} size={44} speaking />
    </Line>
    <Line caption="sizes 20 24 32 36 40 · on a phone">
      {[20, 24, 32, 36, 40].map(size => (
        <Avatar key={size} {...kofi} size={size} />
      ))}
      <Avatar {...sam} size={36}>
        <StatusDot status="online" label="Online on phone" phone />
      </Avatar>
    </Line>
    <Line>
      <Faces size={30} people={[sam, ines, theo, luca]} />
    </Line>
    <Line caption="places">
      <SquareIcon name="The Back Porch" src={picture('porch-icon.webp')} />
      <SquareIcon name="Sunday League" color="#3f8f6a" />
      <SquareIcon name="Night Owls" color="#6a5bb0" />
    </Line>
  </Section>
);

/**
 * The hover row depends on the `is-hover` class, whose rules `showStates` copies from `:hover`;
 * the other rows get their state from props. The count of 5 is written by hand and has to follow
 * the number of rows.
 */
export function Rows() {
  // Starts unfolded. Folding removes the rows from the page instead of hiding them.
  const [open, setOpen] = useState(true);
  return (
    <Section title="List rows">
      <FoldingLabel open={open} count={5} onClick={() => setOpen(!open)}>
        Conversations
      </FoldingLabel>
      {open && (
        <>
          <RowItem icon={<Hash />}>rest</RowItem>
          <RowItem icon={<Hash />} className="is-hover">
            hover
          </RowItem>
          <RowItem icon={<Hash />} aria-current="page">
            current
          </RowItem>
          <RowItem icon={<Hash />} unread end={<Count n={3} />}>
            unread
          </RowItem>
          <RowItem icon={<Hash />} muted end={<BellOff className="icon-small" />}>
            muted
          </RowItem>
        </>
      )}
    </Section>
  );
}
