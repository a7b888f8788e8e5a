import type { api } from '#core/requests/api.ts';
import type { Typed } from './useCard.ts';

/** Without an invite, registering asks for access. */
export const hasNoInvite = ({ inviteCode }: Pick<Typed, 'inviteCode'>): boolean => inviteCode.trim() === '';

/** What is sent of a registration. The note is for those who will read the request for access. */
export function registrationDetails(typed: Typed): Parameters<typeof api.register> {
  return [
    typed.inviteCode.trim(),
    typed.userName.trim(),
    typed.password,
    typed.displayName.trim(),
    typed.email.trim(),
    hasNoInvite(typed) ? typed.note.trim() : '',
    typed.website,
  ];
}
