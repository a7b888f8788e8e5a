import { vi } from 'vitest';
import { openPage, signUp } from '#core/testing/page.ts';
import type { LocalServer } from '../../../localserver/server.ts';
import { inviteFriend } from '../../../localserver/testPerson.ts';
import { fakeMicrophone, NoLink } from './microphones.ts';

export type GuestPage = Awaited<ReturnType<typeof openGuestPage>>;

/**
 * Opens Maya's page and connects it to the server. The test decides when the browser opens her microphone. She is a guest
 * on Theo's server, the porch, which has a voice channel. `line` is the connection between her and the server.
 */
export async function openGuestPage(server: LocalServer, line: Pick<LocalServer, 'origin'> = server) {
  openPage(line);
  await signUp(server, 'maya');
  const asked = fakeMicrophone();
  vi.stubGlobal('RTCPeerConnection', NoLink);
  const { api } = await import('#core/requests/api.ts');
  const theo = await inviteFriend(server, 'theo', (await api.createInvite()).code);
  const porch: string = (await theo.request('POST', '/api/servers', { name: 'Porch', iconColor: '#ff8552' }))
    .body.id;
  const addChannel = async (name: string): Promise<string> => {
    const given = { name, type: 'Voice', categoryId: null };
    return (await theo.request('POST', `/api/servers/${porch}/channels`, given)).body.id;
  };
  const fire = await addChannel('Fire');
  await api.joinServer((await theo.request('POST', `/api/servers/${porch}/invites`)).body.code);
  const { startHub } = await import('#core/hub/chatHub.ts');
  await startHub();
  const { useAuth } = await import('#core/session/auth.ts');
  const { useVoice: voice } = await import('../stores/voice.ts');
  return { theo, maya: useAuth.getState().user?.id ?? '', porch, fire, addChannel, asked, voice };
}
