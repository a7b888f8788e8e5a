import { useServers } from '../../../core/live/servers.ts';
import { api } from '../../../core/requests/api.ts';
import { openDialog } from './openDialogs.ts';

/** Makes an invite code for the server and shows it. When that fails, nothing is shown. */
export async function showInviteCode(serverId: string): Promise<void> {
  const answer = await api.createServerInvite(serverId).catch(() => null);
  if (!answer) return;
  const name = useServers.getState().servers.find(({ id }) => id === serverId)?.name ?? 'this server';
  openDialog('codeCard', {
    title: 'Invite code',
    note: `Share this one-time code so a friend can join ${name}. They need a Quorvel account first: they can ask for one on the sign-up screen.`,
    code: answer.code,
  });
}
