/*
 * Puts the sections from the neighbouring modules on one page and mounts it. The order in the
 * markup is the order on screen, and a new section has to be added both to the imports and to that
 * list. The id "top" on the main element is the target of the link in Appearances. Of the style
 * sheets, kitPage.css is imported last, so its rules win over equally specific ones from the
 * others.
 */
import { createRoot } from 'react-dom/client';
import '../kit.css';
import '../chat/message.css';
import '../chat/composer.css';
import './kitPage.css';
import { Brand } from '../Logo.tsx';
import { Tooltips } from '../layers/Tooltips.tsx';
import { AppearanceSwitches } from './AppearanceSwitches.tsx';
import { Appearances } from './Appearances.tsx';
import { Composer, Messages } from './Chat.tsx';
import { Choosing } from './Choosing.tsx';
import { Buttons, Fields, IconButtons } from './Controls.tsx';
import { Dialogs } from './Dialogs.tsx';
import { ChoiceCards, Colors, MoreFields, SettingRows } from './Entering.tsx';
import { Menus, Notices, Popovers, Waiting } from './Layers.tsx';
import { Files, Moments, Orders, Tables } from './Listing.tsx';
import { People, Rows } from './PeopleAndRows.tsx';
import { Players } from './Players.tsx';
import { Cards, FullSize, OverPictures, Panels } from './Surfaces.tsx';
import { showStates } from './showStates.ts';

/** Shows every shared control in every state, for developers. Only served in development. */
const KitPage = () => (
  <>
    <div className="backdrop" aria-hidden="true" />
    <main className="app kitpage" id="top">
      <header className="kit-header">
        <div>
          <h1 className="heading">The Quorvel kit</h1>
          <p>Light means people. Round is a person, a soft square is a place, names are set in Bricolage.</p>
        </div>
        <Brand />
        <AppearanceSwitches />
      </header>
      <Appearances />
      <IconButtons />
      <Buttons />
      <Fields />
      <Choosing />
      <MoreFields />
      <SettingRows />
      <Colors />
      <ChoiceCards />
      <Moments />
      <Files />
      <Orders />
      <Tables />
      <People />
      <Rows />
      <Menus />
      <Popovers />
      <Dialogs />
      <FullSize />
      <OverPictures />
      <Players />
      <Cards />
      <Panels />
      <Notices />
      <Waiting />
      <Messages />
      <Composer />
    </main>
    <Tooltips />
  </>
);

/**
 * getElementById may return null, and createRoot throws without a valid container, so nothing is
 * mounted on a document that has no such element.
 */
const root = document.getElementById('root');
if (root) createRoot(root).render(<KitPage />);
// Runs even if nothing was mounted. React schedules the render above, so the sections need not be
// in the document yet when this call starts.
showStates();
