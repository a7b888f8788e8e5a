/*
 * Guides the user through planning or editing an event. One form object lives here, the steps get
 * it as props and send back partial changes, and the checks from the form module decide whether
 * the user may go on. Saving checks all steps again, returns to the first one with a problem, and
 * otherwise creates or updates the event. The cover picture takes its own path through cropping
 * and upload, and its URL ends up in the same form.
 */
import { ArrowLeft, Sparkles } from 'lucide-react';
import { type Ref, useEffect, useRef, useState } from 'react';
import type { ServerEvent } from '#contract/places/events.ts';
import { useAction } from '#core/actions/useAction.ts';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { api } from '#core/requests/api.ts';
import type { OnProgress } from '#core/requests/upload.ts';
import { createEvent, updateEvent } from '#core/servers/events.ts';
import { useCropping } from '#parts/pictures/useCropping.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { EventPreview } from '../EventSummary.tsx';
import {
  type EventForm,
  findProblem,
  getChosenChannel,
  getEventStart,
  type Problem,
  toEventForm,
  toEventInput,
  type VoiceChannel,
} from './eventForm.ts';
import { InfoStep } from './InfoStep.tsx';
import { LocationStep } from './LocationStep.tsx';
import styles from './wizard.module.css';

const ImageCropDialog = lazyComponent(() => import('#parts/pictures/ImageCropDialog.tsx'));

/**
 * The index in this list is the step number, which also selects the title and the check in
 * findProblem. A new step has to be added to both lists, and REVIEW has to stay the last index.
 */
const EVENT_WIZARD_STEPS = ['Location', 'Event Info', 'Review'] as const;
const TITLES = ['Where is your event?', "What's your event about?", 'Review'] as const;
const REVIEW = 2;

type EventWizardProps = {
  serverId: string;
  voiceChannels: readonly VoiceChannel[];
  /** Undefined for a new event. */
  existing?: ServerEvent;
  onCancel(): void;
  /**
   * Also called after an existing event is updated, with the event from the response.
   */
  onCreated(event: ServerEvent): void;
};

/** Plans an event in three steps: where, what and when, and a review. */
export function EventWizard({ serverId, voiceChannels, existing, onCancel, onCreated }: EventWizardProps) {
  // Filled once on mounting, so later changes to `existing` do not overwrite what the user has
  // typed.
  const [form, setForm] = useState(() => toEventForm(existing));
  const [step, setStep] = useState(0);
  const [error, setError] = useState<Problem | null>(null);
  const saving = useAction();
  const steps = useRef<HTMLOListElement>(null);
  // Runs after rendering, when the step that holds the invalid field is already on the page. The
  // form belongs to the dialog, so it is reached from the list of steps.
  useEffect(() => {
    // The invalid field may be out of view, and focusing it scrolls to it.
    if (error) steps.current?.closest('form')?.querySelector<HTMLElement>('[aria-invalid]')?.focus();
  }, [error]);
  const clearErrors = () => {
    setError(null);
    saving.setOutcome(null);
  };
  // Merges into the latest form instead of the rendered one. An upload can finish long after it
  // began, and would otherwise undo what was typed meanwhile.
  const edit = (change: Partial<EventForm>) => {
    clearErrors();
    setForm(now => ({ ...now, ...change }));
  };
  const cover = useCover(
    async (picture, onProgress) => edit({ coverImageUrl: (await api.upload(picture, onProgress)).url }),
    setError,
  );
  const plan = { form, channels: voiceChannels };
  const isReview = step === REVIEW;

  const goTo = (next: number) => {
    clearErrors();
    setStep(next);
  };
  // Searches the steps in order. If the chosen channel has been deleted, step 0 reports it and the
  // wizard goes back there from the review. If nothing is wrong, the step stays at REVIEW.
  const submitEvent = async () => {
    // A channel may have been deleted since it was chosen.
    const wrongStep = [0, 1, REVIEW].find(one => findProblem(one, plan)) ?? REVIEW;
    const problem = findProblem(wrongStep, plan);
    const input = toEventInput(plan);
    setStep(wrongStep);
    setError(problem);
    // The input can be null too, and nothing is sent then.
    if (problem || !input) return;
    await saving.run({ errorText: 'Something went wrong.' }, async () => {
      const event = await (existing ? updateEvent(existing.id, input) : createEvent(serverId, input));
      if (saving.isMounted()) onCreated(event);
    });
  };
  // Handles the form's submission on each step. Steps before the review check just themselves, so
  // a start in the past does not stop the user until the review.
  const continueToNextStep = () => {
    if (isReview) return submitEvent();
    const problem = findProblem(step, plan);
    if (problem) setError(problem);
    else goTo(step + 1);
  };
  const saveText = existing ? 'Save Event' : 'Create Event';
  // Saving takes precedence over uploading. The main button gets this value on the review alone,
  // so an upload does not hold up “Next”.
  const busy = (saving.busy && 'Saving…') || (cover.progress !== undefined && 'Uploading…');
  // The start may have passed while the user was looking at the review.
  const shownError = (isReview && findProblem(step, plan)) || error || saving.outcome;
  // Gives a step the error text if the current problem belongs to that field. One problem is held
  // at a time.
  const getError = (at: Problem['at']) => (error?.at === at ? error.text : undefined);
  return (
    <>
      <Dialog
        title={isReview ? <span className="visually-hidden">{TITLES[step]}</span> : TITLES[step]}
        className={styles.wizard}
        busy={saving.busy}
        onClose={onCancel}
        onSubmit={continueToNextStep}
        above={<Steps ref={steps} current={step} />}
        actions={
          <>
            {step > 0 && (
              <Button
                data-back
                kind="quiet"
                className={styles.back}
                disabled={saving.busy}
                onClick={() => goTo(step - 1)}
              >
                <ArrowLeft className="icon-small" />
                Back
              </Button>
            )}
            <Button kind="quiet" disabled={saving.busy} onClick={onCancel}>
              Cancel
            </Button>
            <Button kind="primary" type="submit" busy={isReview && busy}>
              {isReview ? saveText : 'Next'}
            </Button>
          </>
        }
      >
        {step === 0 && (
          <LocationStep error={getError('place')} form={form} voiceChannels={voiceChannels} onChange={edit} />
        )}
        {step === 1 && (
          <InfoStep form={form} existing={existing} cover={cover} getError={getError} onChange={edit} />
        )}
        {isReview && <Review {...plan} />}
        {isReview && shownError && <OutcomeLine isError text={shownError.text} />}
      </Dialog>
      {cover.toCrop && (
        <ImageCropDialog
          file={cover.toCrop.file}
          aspect={800 / 320}
          outWidth={1024}
          round={false}
          title="Adjust cover image"
          onCancel={cover.cancelCrop}
          onConfirm={cover.crop}
        />
      )}
    </>
  );
}

/**
 * An undefined `data-done` leaves the attribute out, whereas false would be written as the text
 * “false”. With `current` at 1, step 0 is done and step 1 is current.
 */
const Steps = ({ ref, current }: { ref: Ref<HTMLOListElement>; current: number }) => (
  <ol ref={ref} className={styles.steps}>
    {EVENT_WIZARD_STEPS.map((name, step) => (
      <li
        key={name}
        data-done={step < current || undefined}
        aria-current={step === current ? 'step' : undefined}
      >
        {name}
      </li>
    ))}
  </ol>
);

/** Crops and uploads the event's picture. The upload continues when the user goes to the next step. */
function useCover(
  send: (picture: File, onProgress: OnProgress) => Promise<unknown>,
  onError: (problem: Problem | null) => void,
) {
  // Undefined means that no upload is running. Zero already counts as running, so compare with
  // undefined instead of testing for a truthy value.
  const [progress, setProgress] = useState<number>();
  const upload = async (_: 'cover', picture: File) => {
    setProgress(0);
    // Removes the message of an earlier attempt, along with any other problem shown.
    onError(null);
    try {
      await send(picture, setProgress);
    } catch {
      // Tied to the cover field in the info step. The review shows the text as well, in case the
      // user has moved on.
      onError({ at: 'cover', text: 'Cover image upload failed.' });
    }
    // Reached after success and failure alike, because the catch above does not rethrow.
    setProgress(undefined);
  };
  // The upload is handed to useCropping, whose result supplies the picture to crop and the crop
  // and cancel handlers used above.
  return { progress, ...useCropping(upload) };
}

type ReviewProps = Parameters<typeof toEventInput>[0];

/**
 * Builds a preview from unsaved input, so gaps get placeholder texts. A name of only spaces shows
 * as “Untitled event”, and an incomplete start becomes an empty string. These texts are not part
 * of what gets saved.
 */
function Review({ form, channels }: ReviewProps) {
  const { name, description, locationType, externalLocation, coverImageUrl } = form;
  return (
    <>
      <EventPreview
        event={{
          status: 'Scheduled',
          startTime: getEventStart(form) ?? '',
          name: name.trim() || 'Untitled event',
          description: description.trim(),
          coverImageUrl,
          locationType,
          channelName: getChosenChannel(form, channels)?.name ?? 'Voice channel',
          externalLocation: externalLocation.trim() || 'Somewhere else',
        }}
      />
      <div className={styles.note}>
        <Sparkles />
        <span>
          <b>Here's a preview of your event.</b>
          This event will auto-start when it's time.
        </span>
      </div>
    </>
  );
}
