/*
 * Draws the rail button for Home with one number for unread direct messages and friend requests
 * together, and decides where a click on it leads.
 */
import { House } from 'lucide-react';
import { useSocial } from '#core/messages/social.ts';
import { addWaitingCount, countUnreadDirect, useIncomingRequests } from '#core/messages/waitingCounts.ts';
import { navigateTo } from '#core/navigation/goTo.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { Count } from '#ui/marks/Count.tsx';
import { Pill } from './Pill.tsx';

const TITLE = 'Friends & Direct Messages';

/** Opens Home. From a server, opens the friend requests if there are any. */
export function HomePill() {
  const messages = useSocial(countUnreadDirect);
  const requests = useIncomingRequests();
  const hasConversation = useSocial(state => state.activeId !== null);
  const homeView = useNavigation(state => state.homeView);
  // An active conversation overrides the section, so games and watch count as elsewhere only
  // without one. The hook stands left of && because it has to run on every render.
  const isElsewhere =
    useNavigation(({ section }) => section === 'games' || section === 'watch') && !hasConversation;

  const goHome = () => {
    useNavigation.getState().closeDrawers();
    // With 2 requests waiting and a server open, the click goes to the requests. If homeView is
    // already true, the else branch runs instead.
    if (!homeView && requests > 0) navigateTo({ type: 'friend-request' });
    else
      useNavigation.setState({ homeView: true, ...(isElsewhere && { section: 'hub', mobileDetail: false }) });
  };
  return (
    <Pill
      label={addWaitingCount(TITLE, messages, requests)}
      data-tip={TITLE}
      aria-current={homeView && !isElsewhere ? 'page' : undefined}
      onClick={goHome}
    >
      <House className="icon-large" />
      <Count n={messages + requests} />
    </Pill>
  );
}
