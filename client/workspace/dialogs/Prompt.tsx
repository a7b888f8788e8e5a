import { useState } from 'react';
import type { ChannelType, Server } from '#contract/places/servers.ts';
import { useAction } from '#core/actions/useAction.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import type { ScreenProps } from '#core/navigation/screens.ts';
import { trackLocation } from '#core/navigation/trackLocation.ts';
import { createChannel } from '#core/servers/serverLists.ts';
import { SERVER_COLOR, useServers } from '#core/servers/servers.ts';
import { ChannelTypeChoice } from '#parts/ChannelTypeChoice.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';

const PROMPTS = {
  'create-server': {
    title: 'Create a server',
    note: "You'll be its owner. You can add text and voice channels right away.",
    placeholder: 'Server name',
    submit: 'Create',
    errorText: 'Could not create the server.',
  },
  'join-server': {
    title: 'Join a server',
    note: 'Paste an invite code a server owner shared with you.',
    placeholder: 'Invite code',
    submit: 'Join',
    errorText: 'Could not join the server.',
  },
  'create-channel': {
    title: 'Create a channel',
    note: null,
    placeholder: 'Channel name',
    submit: 'Create',
    errorText: 'Could not create the channel.',
  },
} as const;

/** Opens the new server, unless the user has gone somewhere else in the meantime. Rejects if the request fails. */
async function openWhenCreated(request: Promise<Server>): Promise<void> {
  const isStillHere = trackLocation('prompt');
  const { id } = await request;
  if (isStillHere()) useNavigation.getState().showServer(id);
}

type PromptProps = ScreenProps['prompt'];

/** Asks for a single text: the name of a new server or channel, or an invite code. */
export default function Prompt({ kind, onClose }: PromptProps) {
  const { title, note, placeholder, submit, errorText } = PROMPTS[kind];
  const { busy, error, run } = useAction();
  // The channel belongs to the server that was current when the dialog opened, even if a notification has
  // opened another server since.
  const [serverId] = useState(() => useServers.getState().currentId);
  const [text, setText] = useState('');
  const [type, setType] = useState<ChannelType>('Text');

  async function submitText(entered: string): Promise<unknown> {
    const { create, join } = useServers.getState();
    if (kind === 'create-server') return openWhenCreated(create(entered, SERVER_COLOR));
    if (kind === 'join-server') return openWhenCreated(join(entered));
    if (serverId === null) throw new Error('This server no longer exists.');
    return createChannel(serverId, { name: entered, type });
  }

  const entered = text.trim();
  const send = async () => {
    // `run` resolves to false if the user has cancelled this dialog. Another one may already be open.
    if (entered && (await run({ errorText }, () => submitText(entered)))) onClose();
  };
  return (
    <Dialog
      title={title}
      onClose={onClose}
      busy={busy}
      onSubmit={send}
      actions={
        <>
          <Button kind="quiet" onClick={onClose}>
            Cancel
          </Button>
          <Button kind="primary" type="submit" busy={busy && submit}>
            {submit}
          </Button>
        </>
      }
    >
      {note && <p>{note}</p>}
      {kind === 'create-channel' && <ChannelTypeChoice type={type} onChange={setType} />}
      <Field
        aria-label={placeholder}
        placeholder={placeholder}
        maxLength={kind === 'create-channel' ? undefined : 64}
        autoComplete="off"
        value={text}
        error={error}
        onChange={event => setText(event.target.value)}
      />
    </Dialog>
  );
}
