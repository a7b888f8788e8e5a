import { ChannelMenu } from './ChannelMenu.tsx';
import { CodeCard } from './CodeCard.tsx';
import { closeDialog, useDialogs } from './openDialogs.ts';
import { Prompt } from './Prompt.tsx';
import { ServerMenu } from './ServerMenu.tsx';

/** Everything that can lie over the workspace's columns. */
export function Dialogs() {
  const { prompt, codeCard, channelMenu, serverMenu } = useDialogs();
  return (
    <>
      {codeCard && <CodeCard {...codeCard} onClose={() => closeDialog('codeCard')} />}
      {channelMenu && <ChannelMenu {...channelMenu} onClose={() => closeDialog('channelMenu')} />}
      {serverMenu && <ServerMenu {...serverMenu} onClose={() => closeDialog('serverMenu')} />}
      {prompt && <Prompt kind={prompt} onClose={() => closeDialog('prompt')} />}
    </>
  );
}
