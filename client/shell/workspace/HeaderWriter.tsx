/*
 * Reads the view, the current server, the active conversation and what waits at home, and writes
 * them into the header store as one value whenever one of them changes. The component draws
 * nothing.
 */
import { useEffect } from 'react';
import { useSocial } from '../../core/live/social.ts';
import { useHeader } from '../../core/shared/header.ts';
import { useNavigation } from './navigation/navigation.ts';
import { waitingAtHome } from './rail/waiting.ts';
import { useCurrentServer } from './servers/currentServer.ts';

/**
 * Clearing the conversation as well means that none is still active behind the server view.
 */
function leaveHome(): void {
  useNavigation.setState({ homeView: false });
  void useSocial.getState().selectConvo(null);
}

/** Keeps the title bar told of what is on screen. A view of its own, so that nothing else renders for it. */
export function HeaderWriter() {
  const homeView = useNavigation(state => state.homeView);
  const serverName = useCurrentServer()?.name ?? 'Quorvel';
  const personName = useSocial(
    ({ conversations, activeConvoId }) =>
      conversations.find(({ id }) => id === activeConvoId)?.user.displayName ?? 'Direct Messages',
  );
  const homeNotif = useSocial(waitingAtHome);

  useEffect(() => {
    useHeader.getState().set({
      view: homeView ? { kind: 'home', title: personName } : { kind: 'server', title: serverName },
      onBack: homeView ? leaveHome : null,
      homeNotif,
    });
  }, [homeView, personName, serverName, homeNotif]);
  // The effect returns the store's own reset as its cleanup, so the header is cleared on unmount
  // and not between two updates.
  useEffect(() => useHeader.getState().reset, []);
  return null;
}
