import type { FunctionComponent } from 'react';
import { closeDialog, type DialogName, useOpenDialogs } from '#core/navigation/screens.ts';
import { ContainedDialog } from '#ui/layers/ContainedDialog.tsx';
import { screens } from '../screens.ts';

/** All open dialogs, in the order in which they were opened. */
export function Dialogs() {
  const open = useOpenDialogs();
  return (Object.keys(open) as DialogName[]).map(name => <OpenDialog key={name} name={name} />);
}

function OpenDialog({ name }: { name: DialogName }) {
  const props = useOpenDialogs(state => state[name]);
  // This cast is safe because `openDialog` makes sure that the props match the view.
  const View = screens[name] as FunctionComponent<{ onClose(): void }>;
  // A delayed response only closes the dialog that sent the request, not one that was opened since.
  const close = () => useOpenDialogs.getState()[name] === props && closeDialog(name);
  return (
    props && (
      <ContainedDialog record={props} onClose={close}>
        <View {...props} onClose={close} />
      </ContainedDialog>
    )
  );
}
