import { lazyComponent } from '#core/lazy/lazyComponent.ts';

/** Most starts meet neither of them. The sign-in screen fetches both ahead. */
export const EmailVerifyGate = lazyComponent(() => import('./EmailVerifyGate.tsx'));

export const OnboardingTour = lazyComponent(() => import('./OnboardingTour.tsx'));
