import type { Registration } from '#contract/people/session.ts';
import type { Typed } from './useCard.ts';

/** True if there is no invite code. Registering then asks for access. */
export const hasNoInvite = ({ inviteCode }: Pick<Typed, 'inviteCode'>): boolean => inviteCode.trim() === '';

/** Returns the registration as the server expects it. The note is for the people who decide about access. */
export function getRegistrationDetails(typed: Typed): Registration {
  return {
    inviteCode: typed.inviteCode.trim(),
    userName: typed.userName.trim(),
    password: typed.password,
    displayName: typed.displayName.trim(),
    email: typed.email.trim(),
    note: hasNoInvite(typed) ? typed.note.trim() : '',
    website: typed.website,
  };
}
