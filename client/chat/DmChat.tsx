/*
 * Puts together what the shared `Chat` needs to show a conversation between two people. `DmChat`
 * waits for a signed-in user and passes it to `OpenDmChat`, which takes the conversation by its
 * id, reads its background from the loaded list and builds the appearance and the map of people.
 * The appearance carries the wording, switches and callbacks for a direct conversation. Both it
 * and the map are memoized, so `Chat` gets the same objects until something they are made from
 * changes.
 */
import { useMemo, useState } from 'react';
import type { PublicUser, User } from '#contract/people/session.ts';
import { conversations } from '#core/messages/conversations.ts';
import { getDirectConversation } from '#core/messages/directConversation.ts';
import { useAuth } from '#core/session/auth.ts';
import { namesWithYou } from '#core/text/format.ts';
import { getEntry } from '#rules/keys.ts';
import { CallElsewhere } from '#voice/Elsewhere.tsx';
import { Chat } from './Chat.tsx';
import { DmComposer } from './composer/DmComposer.tsx';
import type { ConversationAppearance } from './conversationContext.ts';
import { CallMessage } from './direct/CallMessage.tsx';
import { DIRECT_CARDS } from './direct/DirectCards.tsx';
import { DmHeader, type DmHeaderProps } from './direct/DmHeader.tsx';
import { formatFileSize } from './message/attachment/formatSize.ts';
import { getDirectMessageActions } from './message/messageActions.ts';
import { getAuthorName } from './people.ts';

const getDirectAppearance = (
  { id: otherId, displayName }: PublicUser,
  { backgroundUrl, isSideChat }: Pick<ConversationAppearance, 'backgroundUrl' | 'isSideChat'>,
): ConversationAppearance => ({
  name: displayName,
  chatName: `@${displayName}`,
  placeholder: 'Message',
  historyStart: 'Beginning of conversation',
  emptyText: `This is the start of your conversation with ${displayName}.`,
  backgroundUrl,
  hidesBlocked: false,
  isSideChat,
  keepsFileInEdit: true,
  hasBadges: false,
  hasMentions: false,
  hasDateTips: true,
  hasEmojiInTips: false,
  // The other person's display name is enough here, because only two people can react.
  getReactionNames: (userIds, readerId) => namesWithYou(userIds, readerId, displayName),
  // Matches by prefix, so any system type that begins with "call" gets the same component; the
  // others get null.
  getSystemMessage: systemType => (systemType.startsWith('call') ? CallMessage : null),
  writing: {
    Composer: DmComposer,
    attachLabel: 'Attach files',
    mediaLabel: 'Emoji & GIFs',
    hasFileDetails: false,
    isStrictAboutFiles: true,
    isReplyAboveFiles: true,
    // With two people, an author who isn't the other person must be the reader.
    getRepliedName: (message, people) =>
      message.authorId === otherId ? getAuthorName(message, people) : 'yourself',
  },
  actions: {
    hasQuickReactions: false,
    opensOnRightClick: true,
    copiesSelection: true,
    getMenuActions: getDirectMessageActions,
    separated: ['copyText', 'copyId', 'copyImage'],
    labels: { edit: 'Edit message', delete: 'Delete message', report: 'Report message' },
    reportKind: 'dm',
  },
  files: {
    // A size of 0 or a missing one is left out along with its dot, so the label is just the icon
    // and the name.
    getLabel: (name, size) => `📄 ${name}${size ? ` · ${formatFileSize(size)}` : ''}`,
    // The `^` and the slash matter: "image/png" matches, "application/image" doesn't.
    canBeCovered: type => /^(image|video)\//.test(type),
    getCard: type => getEntry(DIRECT_CARDS, type) ?? null,
  },
});

/**
 * A direct conversation. Its state belongs to one conversation: use its id as the `key`, and
 * select it in `useSocial` first.
 */
export default function DmChat(props: DmHeaderProps) {
  // The hook stays out here so that `OpenDmChat` can rely on a user being there in its own hooks.
  const user = useAuth(state => state.user);
  return user && <OpenDmChat {...props} currentUser={user} />;
}

function OpenDmChat({ currentUser, ...props }: DmHeaderProps & { readonly currentUser: User }) {
  const { conversationId, other } = props;
  // The initializer runs once per mount. A changed `conversationId` alone would keep the old
  // conversation, which is why a new `key` is needed.
  const [conversation] = useState(() => getDirectConversation(conversationId));
  // Null while the list hasn't loaded, or when it doesn't contain this conversation.
  const backgroundUrl = conversations.store(
    ({ data }) => data?.find(({ id }) => id === conversationId)?.backgroundUrl ?? null,
  );
  // Being closable is what marks a side chat: passing `onClose` changes the appearance too.
  const isSideChat = props.onClose !== undefined;
  const appearance = useMemo(
    () => getDirectAppearance(other, { backgroundUrl, isSideChat }),
    [other, backgroundUrl, isSideChat],
  );
  const people = useMemo(
    () => new Map([other, currentUser].map(person => [person.id, person])),
    [other, currentUser],
  );
  return (
    <Chat conversation={conversation} appearance={appearance} currentUser={currentUser} people={people}>
      <DmHeader {...props} />
      {/* Below the header, so the call buttons don't move when the notice about a call on another device appears. */}
      <CallElsewhere conversationId={conversationId} />
    </Chat>
  );
}
