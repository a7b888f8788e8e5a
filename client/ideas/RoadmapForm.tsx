/*
 * Edits the status and the public note of one idea together, and stores both in a single
 * `setRoadmap` call. `useEdit` holds the draft, which starts from the idea's own values and leaves
 * the form only through `store`. `useAction` wraps the save and supplies the busy state and the
 * error line.
 */
import { useAction } from '#core/actions/useAction.ts';
import { setRoadmap } from '#core/suggestions/ideaChanges.ts';
import { SUGGESTION_STATUSES, statusOf } from '#core/suggestions/suggestionRules.ts';
import type { Idea } from '#core/suggestions/suggestions.ts';
import { useEdit } from '#parts/forms/useEdit.ts';
import { STATUS_NOTE_MAX } from '#rules/suggestionLimits.ts';
import { Button } from '#ui/controls/Button.tsx';
import { TextArea } from '#ui/controls/Field.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { Card } from '#ui/rows/Card.tsx';

/**
 * The select works with strings and statuses have numeric ids, so ids are converted here and back
 * in `onChange`: 3 becomes '3', then 3 again.
 */
const CHOICES = SUGGESTION_STATUSES.map(({ id, label }) => ({ value: String(id), text: label }));

type RoadmapFormProps = {
  item: Idea;
};

export function RoadmapForm({ item }: RoadmapFormProps) {
  // A missing note becomes an empty string, which keeps the text area controlled and lets its
  // length be limited.
  const { fields, isDirty, edit, save } = useEdit({ status: item.status, note: item.statusNote ?? '' });
  const { busy, error, run } = useAction();
  // `save` runs inside `run`, so a rejected request ends as the error text below the button.
  const store = () =>
    run({ errorText: 'Something went wrong.' }, () =>
      save(() => setRoadmap(item.id, fields.status, fields.note)),
    );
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
      <Button block disabled={!isDirty && !busy} busy={busy && 'Save'} onClick={store}>
        Save
      </Button>
      {error && <OutcomeLine isError text={error} />}
      <p className="hint">Tip: drag cards between columns on the board to change their status quickly.</p>
    </Card>
  );
}
