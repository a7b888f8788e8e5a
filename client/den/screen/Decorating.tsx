import { DenEditor } from '../editor/DenEditor.tsx';
import type { DenStay } from './stay/denStay.ts';

type DecoratingProps = { readonly stay: DenStay; onClose(): void };

/** The editor of the den that one is in. */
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
