/*
 * Renders the dialog for whatever target the watch target store holds, and nothing while it holds
 * none. Closing goes through the same store. The key on each dialog's content makes a change of
 * target mount it anew, so no state carries over from the previous title or collection.
 */
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { useWatchTarget } from '#core/navigation/watchTarget.ts';
import { ContainedDialog } from '#ui/layers/ContainedDialog.tsx';

/**
 * Both contents are imported lazily, so their code is not part of this module's own load.
 */
const Title = lazyComponent(() => import('./dialog/TitleDialog.tsx'));
const SharedList = lazyComponent(() => import('./dialog/SharedListDialog.tsx'));

/** Shows a title or a shared collection in its own dialog. */
export function WatchDialog() {
  const target = useWatchTarget(state => state.target);
  // Read once without subscribing, since only the target has to cause a new render.
  const { close } = useWatchTarget.getState();
  if (!target) return null;
  return (
    <ContainedDialog record={target} onClose={close}>
      {target.type === 'title' ? (
        <Title key={`${target.kind} ${target.id}`} kind={target.kind} id={target.id} onClose={close} />
      ) : (
        <SharedList key={target.token} token={target.token} onClose={close} />
      )}
    </ContainedDialog>
  );
}
