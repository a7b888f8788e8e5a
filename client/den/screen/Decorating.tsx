/*
 * Connects the den editor to the session: edits go to the draft, and saving state and errors come
 * back. Without a draft it shows nothing.
 */
import { DenEditor } from '../editor/DenEditor.tsx';
import type { DenSession } from './session/denSession.ts';

type DecoratingProps = { readonly denSession: DenSession; onClose(): void };

export default function Decorating({ denSession, onClose }: DecoratingProps) {
  const { draft, isSaving, saveError } = denSession.useDenSessionState();
  return (
    draft && (
      <DenEditor
        data={draft}
        onChange={denSession.change}
        onSave={denSession.saveDraft}
        onCancel={onClose}
        saving={isSaving}
        error={saveError}
      />
    )
  );
}
