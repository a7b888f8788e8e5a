import { lazyComponent } from '#core/lazy/lazyComponent.ts';

/** Most users need neither of these screens when the app starts. The sign-in screen loads both in advance. */
export const EmailVerifyGate = lazyComponent(() => import('./EmailVerifyGate.tsx'));

export const OnboardingTour = lazyComponent(() => import('./OnboardingTour.tsx'));
