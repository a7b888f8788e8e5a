/*
 * Fills the main column of the home view. An open conversation takes precedence over the selected
 * section, so going back must clear the conversation as well as reset the section. A conversation
 * also reserves a place for its call, and leaves out its own chat while the call already shows
 * that chat beside it.
 */
import { ArrowLeft } from 'lucide-react';
import type { DirectConversation } from '#contract/chat/direct.ts';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { useConversation } from '#core/messages/conversations.ts';
import { useSocial } from '#core/messages/social.ts';
import { type HomeSection, useNavigation } from '#core/navigation/navigation.ts';
import { getScreen } from '#core/navigation/screens.ts';
import { useMediaQuery } from '#core/page/widths.ts';
import { ColumnButton } from '#parts/ColumnButton.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { ContainedColumn } from '#ui/notices/ContainedColumn.tsx';
import { useIsCoveredByCall } from '#voice/call/useIsCoveredByCall.ts';
import { getConversationBesideCall, useCall } from '#voice/stores/call.ts';
import styles from './home.module.css';
import { HomeHub } from './hub/HomeHub.tsx';
import { SECTION_TITLES } from './sections.ts';

/**
 * Created once, outside the components. A new lazy component in each render would be a new type to
 * React, which would mount the page again and lose its state.
 */
const FriendsPage = lazyComponent(() => import('./friends/FriendsPage.tsx'), 'soon');

/** The open conversation. If there is none, the selected section. */
export function HomeMain() {
  const conversation = useConversation(useSocial(state => state.activeId));
  return (
    <main className="sheet main">
      {conversation ? <OpenConversation key={conversation.id} conversation={conversation} /> : <Section />}
    </main>
  );
}

function OpenConversation({ conversation: { id, user } }: { conversation: DirectConversation }) {
  const isPhone = useMediaQuery();
  // True when the call shows this very conversation next to it. The chat below is then left out,
  // so that it does not appear twice.
  const isBesideCall = useCall(getConversationBesideCall) === id;
  const DirectChat = getScreen('directChat');
  return (
    <>
      <CallSlot conversationId={id} />
      {!isBesideCall && (
        <ContainedColumn lead={isPhone && <BackButton />}>
          <DirectChat conversationId={id} other={user} lead={isPhone && <BackButton />} />
        </ContainedColumn>
      )}
    </>
  );
}

/** The space for the call with this person while the call is docked. */
function CallSlot({ conversationId }: { conversationId: string }) {
  const isHere = useCall(call => call.status === 'active' && call.conversationId === conversationId);
  // Kept apart from `isHere`, because it only hides the slot. While the call is minimized or
  // undocked, the element stays mounted and registered through `setDockSlot`, and it is removed
  // when the call ends or belongs to another conversation.
  const isDocked = useCall(({ docked, minimized }) => docked && !minimized);
  const isOverChat = useIsCoveredByCall(conversationId);
  return (
    isHere && (
      <div
        ref={useCall.getState().setDockSlot}
        className={joinClasses(styles.call, isOverChat && styles.overChat)}
        hidden={!isDocked}
      />
    )
  );
}

function Section() {
  const isPhone = useMediaQuery();
  const section = useNavigation(state => state.section);
  const Page = getPage(section);
  return (
    <>
      {isPhone && (
        <header className="column-header">
          <BackButton />
          <h1 className="heading truncate">{SECTION_TITLES[section]}</h1>
        </header>
      )}
      <ContainedColumn record={section}>
        <Page />
      </ContainedColumn>
    </>
  );
}

/**
 * The hub and the friends page belong to this view. Any other section is looked up among the
 * registered screens.
 */
function getPage(section: HomeSection) {
  if (section === 'hub') return HomeHub;
  return section === 'friends' ? FriendsPage : getScreen(section);
}

/** On phones, goes back to the list. */
function BackButton() {
  const goBack = () => {
    useNavigation.setState({ section: 'hub', mobileDetail: false });
    // Needed because `HomeMain` would otherwise keep showing the conversation instead of the
    // section set above.
    void useSocial.getState().selectConvo(null);
  };
  return <ColumnButton label="Back" icon={<ArrowLeft />} onClick={goBack} />;
}
