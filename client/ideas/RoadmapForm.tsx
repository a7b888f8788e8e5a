import { useState } from 'react';
import { SUGGESTION_STATUSES, statusOf } from '#core/suggestions/suggestionRules.ts';
import type { Idea } from '#core/suggestions/suggestions.ts';
import { STATUS_NOTE_MAX } from '#rules/suggestionLimits.ts';
import { Button } from '#ui/controls/Button.tsx';
import { TextArea } from '#ui/controls/Field.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { Card } from '#ui/rows/Card.tsx';

const CHOICES = SUGGESTION_STATUSES.map(({ id, label }) => ({ value: String(id), text: label }));

type RoadmapFormProps = {
  item: Idea;
  isSaving: boolean;
  onSave(status: Idea['status'], note: string): void;
};

/** What becomes of an idea, and a word about it. */
export function RoadmapForm({ item, isSaving, onSave }: RoadmapFormProps) {
  const [status, setStatus] = useState(statusOf(item.status).id);
  const [note, setNote] = useState(item.statusNote ?? '');
  const isSame = status === item.status && note.trim() === (item.statusNote ?? '');
  return (
    <Card>
      <h4 className="heading">Roadmap</h4>
      <Select
        size="small"
        lead="Status"
        aria-label="Status"
        value={String(status)}
        choices={CHOICES}
        onChange={value => setStatus(statusOf(Number(value)).id)}
      />
      <TextArea
        aria-label="Status note"
        placeholder="Note everyone can see (optional)"
        maxLength={STATUS_NOTE_MAX}
        value={note}
        onChange={event => setNote(event.target.value)}
      />
      <Button
        block
        disabled={isSame && !isSaving}
        busy={isSaving && 'Save'}
        onClick={() => onSave(status, note.trim())}
      >
        Save
      </Button>
      <p className="hint">Tip: drag cards between columns on the board to change their status quickly.</p>
    </Card>
  );
}
