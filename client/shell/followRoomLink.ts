import { denEndpoints } from '#contract/places/dens.ts';
import { useDenVisit } from '#core/navigation/denVisit.ts';
import { trackLocation } from '#core/navigation/trackLocation.ts';
import { showToast } from '#core/notifications/toastMessage.ts';
import { friends } from '#core/people/friends.ts';
import { isDesktop } from '#core/platform/platform.ts';
import { getFailureText } from '#core/requests/failure.ts';
import { makeApi } from '#core/requests/makeApi.ts';
import { useAuth } from '#core/session/auth.ts';

const { joinRoomLink } = makeApi(denEndpoints);

/**
 * Makes the user a friend of the person who shared the link. Then opens their room, if this device has 3D rooms and
 * the user hasn't moved on.
 */
export async function followRoomLink(token: string): Promise<void> {
  const isStillHere = trackLocation();
  try {
    const { ownerId, ownerName } = await joinRoomLink(token);
    if (ownerId === useAuth.getState().user?.id) return;
    // Reload the friends, because the event about the new one may have come before the live connection was ready.
    void friends.reload();
    const title = `You are now friends with ${ownerName}`;
    if (!isDesktop) return alert(`${title}. Open Quorvel on a computer to visit their room.`);
    showToast({ title, text: 'You can ask to visit their room at any time.' });
    if (isStillHere()) await useDenVisit.getState().visit(ownerId, ownerName);
  } catch (error) {
    alert(getFailureText(error, 'This room link did not work.'));
  }
}
