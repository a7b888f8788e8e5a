/*
 * Puts the whole sign-in on one card. The card state from useCard names the current form, and the
 * heading, tabs, form and Google button all follow from it. The two start forms come with this
 * screen, while the others and the gates after them are fetched in the background.
 */
import { Pause, Play } from 'lucide-react';
import { type ReactNode, useEffect, useState } from 'react';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { NARROW_SCREEN, useMediaQuery } from '#core/page/widths.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Tabs } from '#ui/controls/Tabs.tsx';
import { AuthScene } from './AuthScene.tsx';
import { CardHead, CardScreen } from './card/CardScreen.tsx';
import { LoginForm } from './forms/LoginForm.tsx';
import { RegisterForm } from './forms/RegisterForm.tsx';
import { GoogleButton } from './GoogleButton.tsx';
import { EmailVerifyGate, OnboardingTour } from './gates/lazyGates.ts';
import { StillSignedIn } from './StillSignedIn.tsx';
import styles from './signin.module.css';
import { getTagLine } from './tagLine.ts';
import { useBackStep } from './useBackStep.ts';
import { type Form, type FormProps, useCard } from './useCard.ts';

/**
 * One lazy component stands for all forms beyond the first two, so they share a single download.
 */
const LaterForm = lazyComponent(() => import('./forms/LaterForm.tsx'));

/**
 * Partial on purpose: a form without an entry here gives undefined, which is what leads to the
 * lazy one.
 */
const FIRST_FORMS: Readonly<Partial<Record<Form, (props: FormProps) => ReactNode>>> = {
  login: LoginForm,
  register: RegisterForm,
};

/** The people are next to the card, or behind it on phones. Screens in between have no room for them. */
const ROOM_FOR_PEOPLE = `(min-width: 1101px), ${NARROW_SCREEN}`;

/** All ways to sign in, on one card between two pictures of people. */
export default function AuthScreen() {
  const card = useCard();
  // Kept here because both pictures and the toggle share it, so they pause and play together.
  const [isMoving, setIsMoving] = useState(true);
  // The comma in a media query means or: a window of 1101 pixels has the pictures, one of 1100 has
  // them only if the narrow query matches.
  const hasPeople = useMediaQuery(ROOM_FOR_PEOPLE);
  const CurrentForm = FIRST_FORMS[card.form] ?? LaterForm;
  // Runs once, after the first form is drawn, so these downloads do not delay it and a later step
  // need not wait for its code.
  useEffect(() => {
    LaterForm.preload();
    EmailVerifyGate.preload();
    OnboardingTour.preload();
  }, []);

  // On the login form there is nothing to go back to, hence null. Every other form, register
  // included, leads back to login.
  useBackStep(card.form === 'login' ? null : card.toLogin);

  // The tabs are there only for the two forms they switch between. The Google button stays mounted
  // on the other forms as well and is merely told not to show.
  const isStart = card.form === 'login' || card.form === 'register';
  return (
    <CardScreen
      beside={
        hasPeople && (
          <>
            <AuthScene side="left" isMoving={isMoving} />
            <AuthScene side="right" isMoving={isMoving} />
          </>
        )
      }
    >
      <CardHead
        name="Quorvel"
        title={
          <>
            Come <em>hang out.</em>
          </>
        }
      >
        {getTagLine(card)}
      </CardHead>
      {isStart && (
        <Tabs
          label="Sign in or create an account"
          value={card.form}
          onChange={form => card.show(form)}
          tabs={[
            ['login', 'Sign in'],
            ['register', 'Create account'],
          ]}
        />
      )}
      {card.form === 'login' && <StillSignedIn />}
      <CurrentForm card={card} />
      <GoogleButton card={card} isShown={isStart} />
      {hasPeople && <MotionToggle isMoving={isMoving} onChange={setIsMoving} />}
    </CardScreen>
  );
}

/**
 * Holds no state of its own: it reports the opposite of what it was given, and the screen decides.
 */
function MotionToggle({ isMoving, onChange }: { isMoving: boolean; onChange(isMoving: boolean): void }) {
  // Names what a click will do, not the present state, so moving pictures give Pause.
  const action = isMoving ? 'Pause' : 'Play';
  return (
    <Button
      kind="quiet"
      size="small"
      className={styles.pause}
      aria-label={`${action} character animations`}
      onClick={() => onChange(!isMoving)}
    >
      {isMoving ? <Pause className="icon-tiny" /> : <Play className="icon-tiny" />}
      {action} animations
    </Button>
  );
}
