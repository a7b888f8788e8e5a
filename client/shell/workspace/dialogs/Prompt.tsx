/*
 * One dialog serves three tasks: the kind picks the wording from a table and the request to make.
 * Submitting trims the text, marks the dialog busy and hands over to carryOut, whose boolean
 * decides between closing and letting the user try again.
 */
import { type FormEvent, useState } from 'react';
import type { ChannelType } from '../../../../contract/places/servers.ts';
import { useServers } from '../../../core/live/servers.ts';
import { api } from '../../../core/requests/api.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { Chip } from '../../../ui/controls/Chip.tsx';
import { Field } from '../../../ui/controls/Field.tsx';
import { Dialog, DialogActions } from '../../../ui/layers/Dialog.tsx';
import { addChannel } from '../servers/serverLists.ts';
import styles from './dialogs.module.css';

/**
 * The keys double as the type of the kind prop, so a new prompt needs an entry here and a case in
 * carryOut. A null note draws no paragraph.
 */
const PROMPTS = {
  'create-server': {
    title: 'Create a server',
    note: "You'll be its owner. You can add text and voice channels right away.",
    placeholder: 'Server name',
    submit: 'Create',
  },
  'join-server': {
    title: 'Join a server',
    note: 'Paste an invite code a server owner shared with you.',
    placeholder: 'Invite code',
    submit: 'Join',
  },
  'create-channel': {
    title: 'Create a channel',
    note: null,
    placeholder: 'Channel name',
    submit: 'Create',
  },
} as const;

/** What a server's icon is painted with until it has a picture. */
const ICON_COLOR = '#6d5cff';

/** Gives whether the prompt is done. What the server refuses is not explained. */
async function carryOut(kind: keyof typeof PROMPTS, text: string, type: ChannelType): Promise<boolean> {
  const { create, join, currentId } = useServers.getState();
  // Turns a promise into one that always fulfils, with true or false, so send needs no try block
  // and cannot leave the dialog busy after a refused request.
  const succeeded = (work: Promise<unknown>) =>
    work.then(
      () => true,
      () => false,
    );
  switch (kind) {
    case 'create-server':
      await succeeded(create(text, ICON_COLOR));
      return true;
    case 'join-server':
      return succeeded(join(text));
    case 'create-channel':
      // A channel needs a server to belong to. Without a current one no request is made, and the
      // dialog stays open.
      if (currentId === null) return false;
      // The new channel goes into the list of the server that was current when the request began,
      // even if the user has moved on since. An error thrown while adding it also counts as a
      // failure.
      return succeeded(
        api.createChannel(currentId, text, type).then(channel => addChannel(currentId, channel)),
      );
  }
}

interface PromptProps {
  kind: keyof typeof PROMPTS;
  onClose(): void;
}

/** Asks for one text: the name of a new server or channel, or an invite code. */
export function Prompt({ kind, onClose }: PromptProps) {
  const { title, note, placeholder, submit } = PROMPTS[kind];
  const [text, setText] = useState('');
  const [type, setType] = useState<ChannelType>('Text');
  const [isBusy, setIsBusy] = useState(false);

  async function send(event: FormEvent) {
    event.preventDefault();
    const wanted = text.trim();
    // Text of blanks only, such as three spaces, trims to an empty string and is ignored. The busy
    // check keeps a second Enter from sending the same request twice.
    if (!wanted || isBusy) return;
    setIsBusy(true);
    // Busy is lifted only on failure. The typed text is still in state then, so it can be
    // corrected and sent again.
    if (await carryOut(kind, wanted, type)) onClose();
    else setIsBusy(false);
  }
  return (
    <Dialog title={title} onClose={onClose} busy={isBusy}>
      {note && <p>{note}</p>}
      <form onSubmit={send}>
        {kind === 'create-channel' && (
          <div className={styles.types}>
            <Chip aria-pressed={type === 'Text'} onClick={() => setType('Text')}>
              # Text
            </Chip>
            <Chip aria-pressed={type === 'Voice'} onClick={() => setType('Voice')}>
              🔊 Voice
            </Chip>
          </div>
        )}
        <Field
          aria-label={placeholder}
          placeholder={placeholder}
          maxLength={kind === 'create-channel' ? undefined : 64}
          autoComplete="off"
          value={text}
          onChange={event => setText(event.target.value)}
        />
        <DialogActions>
          <Button kind="quiet" onClick={onClose}>
            Cancel
          </Button>
          <Button kind="primary" type="submit" busy={isBusy && submit}>
            {submit}
          </Button>
        </DialogActions>
      </form>
    </Dialog>
  );
}
