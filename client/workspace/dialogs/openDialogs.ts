import { create } from 'zustand';
import type { Point } from '#ui/layers/placement.ts';

/** Every dialog and menu of the workspace, with what it shows. `Dialogs` has the view of each. */
type DialogContents = {
  readonly prompt: 'create-server' | 'join-server' | 'create-channel';
  readonly codeCard: { readonly title: string; readonly note?: string; readonly code: string | null };
  readonly channelMenu: Point & { readonly channelId: string; readonly name: string };
  readonly serverMenu: Point & { readonly serverId: string };
};

/** What is open. A dialog may lie over another. */
export const useDialogs = create<Partial<DialogContents>>()(() => ({}));

export function openDialog<Name extends keyof DialogContents>(
  name: Name,
  content: DialogContents[Name],
): void {
  useDialogs.setState({ [name]: content });
}

export function closeDialog(name: keyof DialogContents): void {
  useDialogs.setState({ [name]: undefined });
}
