import { create } from 'zustand';
import { api } from '../requests/api.ts';
import { getFailureText } from '../requests/failure.ts';
import { useServers } from '../servers/servers.ts';
import { openDialog } from './screens.ts';
import { trackLocation } from './trackLocation.ts';

/** The server for which an invite code is being created. */
export const useInviting = create<{ readonly serverId: string | null }>()(() => ({ serverId: null }));

/**
 * Creates an invite code for the server and shows it, or an error text. Creates only one at a time. A code is shown even if
 * the user has moved on, because it exists and can be used. An error is only shown if the user is still there.
 */
export async function showInviteCode(serverId: string): Promise<void> {
  if (useInviting.getState().serverId !== null) return;
  useInviting.setState({ serverId });
  const title = 'Invite code';
  const onRetry = () => showInviteCode(serverId);
  const isStillHere = trackLocation('codeCard');
  try {
    const { code } = await api.createServerInvite(serverId);
    const name = useServers.getState().servers.find(({ id }) => id === serverId)?.name ?? 'this server';
    openDialog('codeCard', {
      title,
      note: `Share this one-time code so a friend can join ${name}. They need a Quorvel account first: they can ask for one on the sign-up screen.`,
      code,
      onRetry,
    });
  } catch (failure) {
    if (isStillHere()) openDialog('codeCard', { title, note: getFailureText(failure), code: null, onRetry });
  } finally {
    useInviting.setState({ serverId: null });
  }
}
