import { useEffect } from 'react';
import { useSocial } from '#core/messages/social.ts';
import { useHeader } from '#core/navigation/header.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { isBuilt, openDialog } from '#core/navigation/screens.ts';
import { useCurrentServer } from '#core/servers/currentServer.ts';
import { waitingAtHome } from './rail/waiting.ts';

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
      onWhatsNew: isBuilt('whatsNew') ? () => openDialog('whatsNew') : null,
      homeNotif,
    });
  }, [homeView, personName, serverName, homeNotif]);
  useEffect(() => useHeader.getState().reset, []);
  return null;
}
