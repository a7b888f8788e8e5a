import { lazyComponent } from '#core/lazy/lazyComponent.ts';

/** Most starts need neither of these. The sign-in screen loads both in advance. */
export const EmailVerifyGate = lazyComponent(() => import('./EmailVerifyGate.tsx'));

export const OnboardingTour = lazyComponent(() => import('./OnboardingTour.tsx'));
