import type { FunctionComponent } from 'react';
import { closeDialog, type DialogName, useOpenDialogs } from '#core/navigation/screens.ts';
import { ContainedDialog } from '#ui/layers/ContainedDialog.tsx';
import { screens } from '../screens.ts';

/** Everything that lies over the workspace's columns, in the order in which it was opened. */
export function Dialogs() {
  const open = useOpenDialogs();
  return (Object.keys(open) as DialogName[]).map(name => <OpenDialog key={name} name={name} />);
}

function OpenDialog({ name }: { name: DialogName }) {
  const props = useOpenDialogs(state => state[name]);
  // `openDialog` has seen to it that the two belong together.
  const View = screens[name] as FunctionComponent<{ onClose(): void }>;
  // A late answer closes the dialog that has waited for it, not one that was opened since.
  const close = () => useOpenDialogs.getState()[name] === props && closeDialog(name);
  return (
    props && (
      <ContainedDialog record={props} onClose={close}>
        <View {...props} onClose={close} />
      </ContainedDialog>
    )
  );
}
