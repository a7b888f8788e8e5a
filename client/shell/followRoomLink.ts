import { denEndpoints } from '#contract/places/dens.ts';
import { useDenVisit } from '#core/navigation/denVisit.ts';
import { useFriends } from '#core/people/friends.ts';
import { isDesktop } from '#core/platform/platform.ts';
import { failureText } from '#core/requests/failure.ts';
import { makeApi } from '#core/requests/makeApi.ts';
import { useAuth } from '#core/session/auth.ts';

const { joinRoomLink } = makeApi(denEndpoints);

/** Makes friends with the owner of a room link, and goes to their room where there are 3D rooms. */
export async function followRoomLink(token: string): Promise<void> {
  try {
    const { ownerId, ownerName } = await joinRoomLink(token);
    if (ownerId === useAuth.getState().user?.id) return;
    // The live connection may not have been there yet to hear of it.
    void useFriends.getState().load();
    if (isDesktop) await useDenVisit.getState().visit(ownerId, ownerName);
    else alert(`You are now friends with ${ownerName}. Open Quorvel on a computer to visit their room.`);
  } catch (error) {
    alert(failureText(error, 'This room link did not work.'));
  }
}
