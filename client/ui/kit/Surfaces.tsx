/*
 * Shows the larger surfaces with sample content: a dialog with pages, glass controls over
 * pictures, cards on a shelf, and panels that can be resized or moved. Each sample component holds
 * its own state and passes values down with a setter as the callback, so the pieces are controlled
 * from here and the samples don't affect each other. The dialog and the floating dock are rendered
 * only while their flag is set, whereas what was last chosen in them is kept outside that
 * condition. Many controls have no handler and are there just to show a state.
 */
import {
  Headphones,
  Maximize,
  MessageCircle,
  MicOff,
  Palette,
  PhoneOff,
  Search,
  SlidersHorizontal,
  User,
  Video,
} from 'lucide-react';
import { useRef, useState } from 'react';
import { Button } from '../controls/Button.tsx';
import { Field } from '../controls/Field.tsx';
import { IconButton } from '../controls/IconButton.tsx';
import { Segmented } from '../controls/Segmented.tsx';
import { ResizablePanel } from '../frame/ResizablePanel.tsx';
import { Glass, GlassBar, GlassButton, Tile } from '../glass/Glass.tsx';
import { MovableBar } from '../layers/MovableBar.tsx';
import type { Point } from '../layers/placement.ts';
import { PageBody, type PageGroup, PageHead, PagesDialog } from '../pages/PagesDialog.tsx';
import { Avatar } from '../people/Avatar.tsx';
import { Card, CardButton, CardMain } from '../rows/Card.tsx';
import { FoldingSection } from '../rows/FoldingSection.tsx';
import { RowItem } from '../rows/RowItem.tsx';
import { Shelf } from '../rows/Shelf.tsx';
import { jonas, maya, noor, theo } from './people.ts';
import { Line, Section } from './Section.tsx';

/**
 * The type argument limits the page ids to the same three names as the `page` state in `FullSize`,
 * so a mistyped id here fails type checking. A new page needs its id added in both places.
 */
const PAGES: readonly PageGroup<'profile' | 'appearance' | 'voice'>[] = [
  { name: 'User Settings', pages: [{ id: 'profile', name: 'Profile', icon: <User /> }] },
  {
    name: 'App Settings',
    pages: [
      { id: 'appearance', name: 'Appearance', icon: <Palette /> },
      { id: 'voice', name: 'Voice & Video', icon: <Headphones /> },
    ],
  },
];

/**
 * Shows a page heading on its own, then the same kind of heading inside the dialog. Rendering
 * `PagesDialog` is what opens it, and `onClose` closes it by clearing the flag, which removes it
 * from the page.
 */
export function FullSize() {
  const [isOpen, setIsOpen] = useState(false);
  // Kept outside the dialog, so opening it again returns to the page that was chosen last.
  const [page, setPage] = useState<'profile' | 'appearance' | 'voice'>('appearance');
  // Flattens the groups into one list to find the name of the chosen page: 'voice' gives 'Voice &
  // Video'. The lookup may be undefined as far as the types know, hence the empty fallback for
  // `pageName`. Choosing a page changes this name, while the hint, icon and body stay the same.
  const name = PAGES.flatMap(({ pages }) => pages).find(({ id }) => id === page)?.name;
  return (
    <Section title="Full-size dialog">
      <PageHead title="Appearance" hint="Theme, accent colour, density and text size." />
      <Button onClick={() => setIsOpen(true)}>Open settings</Button>
      {isOpen && (
        <PagesDialog
          title="Your settings"
          subtitle="Make yourself at home"
          groups={PAGES}
          page={page}
          pageName={name ?? ''}
          onPage={setPage}
          onClose={() => setIsOpen(false)}
          search={
            <Field
              type="search"
              size="small"
              icon={<Search className="icon-small" />}
              aria-label="Search settings"
              placeholder="Search settings"
            />
          }
          foot={
            <>
              <RowItem icon={<PhoneOff />} danger>
                Log out
              </RowItem>
              <small>Quorvel v2.8.0</small>
            </>
          }
        >
          <PageHead title={name} hint="Theme, accent colour, density and text size." icon={<Palette />} />
          <PageBody>
            {['Theme', 'Accent color', 'Message density', 'Sounds', 'Corners', 'Lamps'].map(part => (
              <section key={part}>
                <h3 className="heading">{part}</h3>
                <Card>
                  <p className="muted">Whatever there is to choose.</p>
                </Card>
              </section>
            ))}
          </PageBody>
        </PagesDialog>
      )}
    </Section>
  );
}

/**
 * Several buttons appear twice, such as Deafen and Chat, to show one control in different states.
 * Hover and focus are forced with the `is-hover` and `is-focus` classes; pressed, expanded and
 * disabled use the real attributes.
 */
export function OverPictures() {
  // The explicit union matters: from 'near' alone the state would be typed as any string, and
  // `setSeat` goes straight to `Segmented` as its callback.
  const [seat, setSeat] = useState<'near' | 'far'>('near');
  return (
    <Section title="Over pictures" wide>
      <div className="stage kitstage">
        <div className="kit-row">
          <Tile speaking>
            <img src={maya.src} alt="" />
          </Tile>
          <Tile color={theo.color}>
            <Avatar {...theo} size={44} />
          </Tile>
          <Glass small>3 watching</Glass>
          <GlassButton>Hide</GlassButton>
          <Glass>
            <IconButton label="Fullscreen">
              <Maximize />
            </IconButton>
            <IconButton label="Filters" aria-pressed={true}>
              <SlidersHorizontal />
            </IconButton>
          </Glass>
          <Glass>
            <Segmented
              label="View"
              value={seat}
              onChange={setSeat}
              choices={[
                ['near', 'Near'],
                ['far', 'Far'],
              ]}
            />
          </Glass>
        </div>
        <GlassBar label="Call controls">
          <IconButton label="Deafen">
            <Headphones />
          </IconButton>
          <IconButton label="Deafen" className="is-hover">
            <Headphones />
          </IconButton>
          <IconButton label="Unmute" kind="off">
            <MicOff />
          </IconButton>
          <IconButton label="Camera" aria-pressed={true}>
            <Video />
          </IconButton>
          <hr />
          <IconButton label="Filters" aria-expanded={true}>
            <SlidersHorizontal />
          </IconButton>
          <IconButton label="Chat" className="is-focus">
            <MessageCircle />
          </IconButton>
          <IconButton label="Chat" disabled>
            <MessageCircle />
          </IconButton>
          <IconButton label="Leave call" kind="end">
            <PhoneOff />
          </IconButton>
        </GlassBar>
      </div>
    </Section>
  );
}

/**
 * The shelf repeats four people to make eight cards, so their ids and names occur twice and can't
 * serve as keys. The index can, because the list is constant.
 */
export function Cards() {
  // Holds the name of the pressed card, which is also its text and key. Just one of the two can be
  // pressed at a time, and pressing it again leaves it chosen.
  const [chosen, setChosen] = useState('Dark');
  return (
    <Section title="Cards and shelf" wide>
      <Line caption="choice">
        {['Dark', 'Light'].map(name => (
          <CardButton
            key={name}
            className="kitcard"
            aria-pressed={chosen === name}
            onClick={() => setChosen(name)}
          >
            {name}
          </CardButton>
        ))}
        <CardButton className="kitcard is-hover">Hover</CardButton>
        <CardButton className="kitcard is-focus">Focus</CardButton>
        <Card className="kitcard">
          <CardMain>With more</CardMain>
          <Button size="small">Join</Button>
        </Card>
      </Line>
      <Shelf label="People">
        {[maya, theo, noor, jonas, maya, theo, noor, jonas].map((person, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the items never move
          <CardButton key={index} className="kitcard">
            <Avatar {...person} size={44} />
            <b className="heading">{person.name}</b>
          </CardButton>
        ))}
      </Shelf>
    </Section>
  );
}

export function Panels() {
  // Starts at the same 220 that is passed as `defaultWidth`, within the limits of 160 and 320. The
  // panel reports a new width through `onWidth`, and the next render hands it back.
  const [width, setWidth] = useState(220);
  // Undefined until the dock is first moved. It is kept here and not in the dock, so hiding the
  // dock and floating it again brings back the last reported position.
  const [at, setAt] = useState<Point>();
  const [isFloating, setIsFloating] = useState(false);
  // Null at first, since the dock isn't rendered until the button is pressed.
  const bar = useRef<HTMLElement>(null);
  return (
    <Section title="Panels and docks" wide>
      <div className="kitpanels">
        <p className="muted">Draw the edge of the panel beside this.</p>
        <ResizablePanel
          name="members"
          side="right"
          width={width}
          min={160}
          max={320}
          defaultWidth={220}
          onWidth={setWidth}
        >
          <div className="sheet">
            <FoldingSection label="Online" count={2}>
              <RowItem>Maya</RowItem>
              <RowItem>Theo</RowItem>
            </FoldingSection>
            <FoldingSection label="Offline" count={1} startsClosed>
              <RowItem>Noor</RowItem>
            </FoldingSection>
          </div>
        </ResizablePanel>
      </div>
      <div className="kit-row">
        <Button aria-pressed={isFloating} onClick={() => setIsFloating(!isFloating)}>
          Float a dock
        </Button>
      </div>
      {isFloating && (
        <MovableBar ref={bar} label="dock" className="glass" at={at} onMove={setAt}>
          <Avatar {...maya} size={30} />
          <b>Maya</b>
          <IconButton label="Unmute" kind="off">
            <MicOff />
          </IconButton>
        </MovableBar>
      )}
    </Section>
  );
}
