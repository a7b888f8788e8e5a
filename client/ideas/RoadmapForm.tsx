import { ignoreFailure } from '#core/async.ts';
import { SUGGESTION_STATUSES, statusOf } from '#core/suggestions/suggestionRules.ts';
import { type Idea, type Roadmap, roadmapOf } from '#core/suggestions/suggestions.ts';
import { keptEdits, useEdit } from '#parts/forms/useEdit.ts';
import { STATUS_NOTE_MAX } from '#rules/suggestionLimits.ts';
import { Button } from '#ui/controls/Button.tsx';
import { TextArea } from '#ui/controls/Field.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { Card } from '#ui/rows/Card.tsx';

const CHOICES = SUGGESTION_STATUSES.map(({ id, label }) => ({ value: String(id), text: label }));

const keptNotes = keptEdits<Roadmap>();

type RoadmapFormProps = {
  item: Idea;
  isSaving: boolean;
  /** Finishes once the idea has been loaded again. */
  onSave(changes: Partial<Roadmap>): Promise<void>;
};

/** What becomes of an idea, and a word about it. */
export function RoadmapForm({ item, isSaving, onSave }: RoadmapFormProps) {
  const { fields, isDirty, edit, save } = useEdit(roadmapOf(item), keptNotes(item.id));
  return (
    <Card>
      <h4 className="heading">Roadmap</h4>
      <Select
        size="small"
        lead="Status"
        aria-label="Status"
        value={String(statusOf(fields.status).id)}
        choices={CHOICES}
        onChange={value => edit({ status: statusOf(Number(value)).id })}
      />
      <TextArea
        aria-label="Status note"
        placeholder="Note everyone can see (optional)"
        maxLength={STATUS_NOTE_MAX}
        value={fields.note}
        onChange={event => edit({ note: event.target.value })}
      />
      <Button
        block
        disabled={!isDirty && !isSaving}
        busy={isSaving && 'Save'}
        onClick={() => ignoreFailure(save(onSave), 'whoever asked shows it')}
      >
        Save
      </Button>
      <p className="hint">Tip: drag cards between columns on the board to change their status quickly.</p>
    </Card>
  );
}
