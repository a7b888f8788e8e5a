import { create } from 'zustand';
import { api } from '../requests/api.ts';
import { getFailureText } from '../requests/failure.ts';
import { useServers } from '../servers/servers.ts';
import { openDialog } from './screens.ts';
import { trackLocation } from './trackLocation.ts';

/** The server whose invite code is being made. */
export const useInviting = create<{ readonly serverId: string | null }>()(() => ({ serverId: null }));

/**
 * Makes an invite code for the server and shows it, or why there is none. One at a time: each code counts, so it is
 * shown also when the user has gone on meanwhile. A late failure is not.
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
