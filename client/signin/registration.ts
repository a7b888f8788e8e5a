import type { Registration } from '#contract/people/session.ts';
import type { Typed } from './useCard.ts';

/** Without an invite, registering asks for access. */
export const hasNoInvite = ({ inviteCode }: Pick<Typed, 'inviteCode'>): boolean => inviteCode.trim() === '';

/** What is sent of a registration. The note is for those who will read the request for access. */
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
