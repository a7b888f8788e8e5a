/*
 * Picks the sentence for the form that is open, with the address filled in where a form concerns
 * one. There is no default case, so a strict type check reports a form added without a text.
 */
import type { SignInCard } from './useCard.ts';

/** Returns the text below the heading. */
export function getTagLine({
  form,
  registration,
  google,
  awaitsGoogleReturn,
}: Pick<SignInCard, 'form' | 'registration' | 'google' | 'awaitsGoogleReturn'>): string {
  switch (form) {
    case 'accessRequest':
      return 'You’re on the list.';
    case 'mfa':
      return 'Verify it’s you.';
    case 'login':
      return 'Your room, your people, your night.';
    case 'googleCode':
      // Mentions a code only if the user must type one, which is also so after asking for the
      // field on the desktop.
      return awaitsGoogleReturn
        ? 'Finish signing in with Google in your browser. We’ll bring you back here automatically.'
        : 'Finish signing in with Google in your browser, then type the code it shows.';
    case 'googleInvite':
      return `Create your account for ${google.email}.`;
    case 'registerCode':
      return `Enter the code we sent to ${registration.email}.`;
    case 'register':
      return 'Create your account, or ask to join.';
    case 'forgot':
    case 'reset':
      return 'Reset your password with an emailed code.';
  }
}
