import { DenEditor } from '../editor/DenEditor.tsx';
import type { DenStay } from './stay/denStay.ts';

type DecoratingProps = { readonly stay: DenStay; onClose(): void };

/** The editor for the den the user is in. */
export default function Decorating({ stay, onClose }: DecoratingProps) {
  const { draft, isSaving, saveError, isElsewhere } = stay.useDenStayState();
  return (
    draft && (
      <DenEditor
        data={draft}
        onChange={stay.change}
        onSave={stay.saveDraft}
        onCancel={onClose}
        saving={isSaving}
        error={saveError}
        isElsewhere={isElsewhere}
      />
    )
  );
}
