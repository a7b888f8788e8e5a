/*
 * Shows a short tour as a modal card, one slide at a time. The step number is the only state kept
 * here, and the picture, text, progress bar and button labels follow from it. Buttons, keys and
 * the app's back button share the same two functions, so both ends of the tour are handled in one
 * place. Finishing, skipping, closing and Escape just call `onDone`; nothing here records or hides
 * the tour, so that is left to the caller.
 */
import { Sparkles, X } from 'lucide-react';
import { useEffect, useEffectEvent, useId, useState } from 'react';
import { canVisitDens } from '#core/navigation/denVisit.ts';
import { useAuth } from '#core/session/auth.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Logo } from '#ui/Logo.tsx';
import { Progress } from '#ui/marks/Progress.tsx';
import { CardScreen } from '../card/CardScreen.tsx';
import { useBackStep } from '../useBackStep.ts';
import { TourCallArt, TourCharacterArt, TourServersArt } from './TourArt.tsx';
import styles from './tour.module.css';

/**
 * A function, because one picture needs the user's name and one text asks `canVisitDens()` while
 * rendering. The step logic takes its length from this list.
 */
const ONBOARDING_SLIDES = (name: string) => [
  {
    title: 'Welcome to Quorvel',
    body: 'Your private, invite-only hangout for a small circle of friends. No ads, no tracking, no noise.',
    picture: <Logo size={96} />,
  },
  {
    title: 'This is your character',
    body: 'It stands on stage in servers you join and walks around 3D rooms. Dress it up any time in Settings, 3D Character.',
    picture: <TourCharacterArt name={name} />,
  },
  {
    title: 'Talk, call and share',
    body: 'Text channels with reactions, threads and voice messages. Jump into voice, turn on your camera or share your screen.',
    picture: <TourCallArt />,
  },
  {
    title: 'Your own room',
    body: `${canVisitDens() ? '' : 'You can only visit rooms on a computer. '}Decorate My Room, then send its link to a friend. You approve each visit at the door.`,
    picture: <span className={styles.emoji}>🏠</span>,
  },
  {
    title: 'Servers and your look',
    body: 'Create a server, invite the friends you choose and give them roles. Pick a theme and accent, and lighter effects in Settings, Performance.',
    picture: <TourServersArt />,
  },
];

/** Welcomes a user who is new on this device. */
export default function OnboardingTour({ onDone }: { onDone(): void }) {
  // `||` rather than `??`, so that an empty display name also becomes "You".
  const name = useAuth(state => state.user?.displayName) || 'You';
  const titleId = useId();
  const slides = ONBOARDING_SLIDES(name);
  const [step, setStep] = useState(0);
  const slide = slides[step];
  // Steps count from 0. With five slides the last is step 4, shown as "Step 5 of 5" with a full
  // progress bar.
  const isLast = step === slides.length - 1;

  // Ends the tour instead of stepping past the last slide, so `step` stays a valid index.
  const next = () => (isLast ? onDone() : setStep(step + 1));
  // The lower limit matters for the left arrow key, which still works on the first slide where the
  // Back button is disabled.
  const back = () => setStep(Math.max(0, step - 1));

  // The first slide has nothing to go back to, so null leaves the back button its usual effect.
  useBackStep(step > 0 ? back : null);
  const onKey = useEffectEvent((event: KeyboardEvent) => {
    // A focused button handles the Enter key itself.
    const isForButton = event.key === 'Enter' && event.target instanceof HTMLButtonElement;
    // Next has the focus at first. Without this return, one Enter would count here and again as
    // the button's click.
    if (isForButton) return;
    if (event.key === 'ArrowRight' || event.key === 'Enter') next();
    if (event.key === 'ArrowLeft') back();
    if (event.key === 'Escape') onDone();
  });
  // Subscribes once. `onKey` is an effect event, so it still sees the current step and `onDone`.
  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKey(event);
    window.addEventListener('keydown', listener);
    return () => window.removeEventListener('keydown', listener);
  }, []);

  return (
    <CardScreen>
      <div className={styles.tour} role="dialog" aria-modal="true" aria-labelledby={titleId}>
        <header className="row">
          <Sparkles className={styles.sparkle} />
          <h1 className="heading grow" id={titleId}>
            Welcome to Quorvel
          </h1>
          <IconButton label="Close the tour" onClick={onDone}>
            <X />
          </IconButton>
        </header>
        <div className={styles.picture} key={`picture${step}`}>
          {slide?.picture}
        </div>
        <div className={styles.words} aria-live="polite">
          <small>
            Step {step + 1} of {slides.length}
          </small>
          <h2 className="heading">{slide?.title}</h2>
          <p>{slide?.body}</p>
        </div>
        <Progress label="Tour progress" done={(step + 1) / slides.length} />
        <footer className="row">
          <Button kind="quiet" onClick={onDone}>
            Skip tour
          </Button>
          <span className="grow" />
          <Button disabled={step === 0} onClick={back}>
            Back
          </Button>
          <Button kind="primary" autoFocus onClick={next}>
            {isLast ? 'Enter Quorvel' : 'Next'}
          </Button>
        </footer>
      </div>
    </CardScreen>
  );
}
