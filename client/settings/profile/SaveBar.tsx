/*
 * Shows the state of the form with the buttons that revert or save it. Saving happens in the click
 * handler; the submit type and the form's id only let Enter in a field trigger that click.
 */
import { Button } from '#ui/controls/Button.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { PROFILE_FORM_ID } from './ProfilePage.tsx';
import styles from './profilePage.module.css';
import type { ProfileForm } from './useProfileForm.ts';

/**
 * The order matters: a running save hides the other states, and an invalid song link comes before
 * unsaved changes because it blocks saving.
 */
function getStateText({ isSaving, isSongValid, isDirty }: ProfileForm): string {
  if (isSaving) return 'Saving your profile…';
  if (!isSongValid) return 'Check your theme song link';
  return isDirty ? 'You have unsaved profile changes' : 'Your profile is up to date';
}

export function SaveBar({ form }: { form: ProfileForm }) {
  const { isDirty, isSaving, isSongValid, error, images, revert, save } = form;
  const failure = error || images.error;
  // False becomes undefined below, so that React leaves the attribute out instead of writing
  // "false".
  const isMarked = isDirty && isSongValid && !isSaving;
  return (
    <footer className={styles.bar}>
      <div className="grow">
        {failure && <OutcomeLine isError text={failure} />}
        <p role="status" data-unsaved={isMarked || undefined}>
          {getStateText(form)}
        </p>
      </div>
      <Button kind="quiet" disabled={!isDirty || isSaving} onClick={revert}>
        Revert
      </Button>
      <Button
        type="submit"
        form={PROFILE_FORM_ID}
        kind="primary"
        disabled={!isDirty || !isSongValid || images.busy}
        busy={isSaving && 'Saving…'}
        onClick={save}
      >
        Save changes
      </Button>
    </footer>
  );
}
