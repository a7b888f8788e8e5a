// biome-ignore-all lint/style/noRestrictedImports: this page shows the pieces of every folder beside it
import { Bell, Pin, Search, Send } from 'lucide-react';
import { useState } from 'react';
import { createRoot } from 'react-dom/client';
import '../kit.css';
import './kitPage.css';
import { Button } from '../controls/Button.tsx';
import { Field } from '../controls/Field.tsx';
import { IconButton } from '../controls/IconButton.tsx';
import { Logo, LogoMark } from '../Logo.tsx';
import { Dialog, DialogActions } from '../layers/Dialog.tsx';
import { Menu, MenuItem } from '../layers/Menu.tsx';
import { Avatar } from '../people/Avatar.tsx';
import { PresenceDot } from '../people/PresenceDot.tsx';
import { showStates } from './showStates.ts';

function Page() {
  const [dialog, setDialog] = useState(false);
  const [busy, setBusy] = useState(false);
  const [menu, setMenu] = useState<{ x: number; y: number }>();
  return (
    <div
      className="app kitpage"
      onContextMenu={e => {
        e.preventDefault();
        setMenu({ x: e.clientX, y: e.clientY });
      }}
    >
      <Logo /> <LogoMark size={56} />
      <Button kind="primary">Save</Button>
      <Button kind="primary" className="is-hover">
        Save
      </Button>
      <Button kind="danger" disabled>
        Save
      </Button>
      <Button onClick={() => setDialog(true)}>Open</Button>
      <Button busy={busy && 'Please wait…'} onClick={() => setBusy(true)}>
        Save the whole thing
      </Button>
      <IconButton label="Pin">
        <Pin />
      </IconButton>
      <IconButton label="Send" kind="primary">
        <Send />
      </IconButton>
      <Field label="Username" placeholder="Username" error="Nope" icon={<Search className="s" />} />
      <Avatar name="Ada" color="#a8527e" speaking>
        <PresenceDot status="idle" label="Idle" />
      </Avatar>
      {dialog && (
        <Dialog title="Restart Quorvel?" onClose={() => setDialog(false)}>
          <p className="muted">This fully relaunches the app.</p>
          <DialogActions>
            <Button kind="quiet" onClick={() => setDialog(false)}>
              Cancel
            </Button>
            <Button kind="primary">Restart</Button>
          </DialogActions>
        </Dialog>
      )}
      {menu && (
        <Menu at={menu} label="Things" onClose={() => setMenu(undefined)}>
          <MenuItem icon={<Bell />} onClick={() => setDialog(true)}>
            Mute Server
          </MenuItem>
          <hr />
          <MenuItem danger icon={<Pin />}>
            Delete
          </MenuItem>
        </Menu>
      )}
    </div>
  );
}
const root = document.getElementById('root');
if (root) createRoot(root).render(<Page />);
showStates();
