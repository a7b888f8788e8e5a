/*
 * Renders the attachments of direct conversations that aren't files: a buzz, an invite to a room
 * and an invite to a voice channel. DIRECT_CARDS maps each media type to its component. The
 * invites carry their target in the attachment's URL, as parts separated by colons, and their
 * title in its name. Both share one frame and hand their button to it as children.
 */
import { BellRing, Volume2 } from 'lucide-react';
import type { ReactNode } from 'react';
import { BUZZ_MIME, DEN_INVITE_MIME, VOICE_INVITE_MIME } from '#contract/chat/direct.ts';
import { useDenVisit } from '#core/navigation/denVisit.ts';
import { isDesktop } from '#core/platform/platform.ts';
import { useAuth } from '#core/session/auth.ts';
import { Button } from '#ui/controls/Button.tsx';
import { useVoiceInvites } from '#voice/stores/voiceInvites.ts';
import type { MessageCard } from '../conversationContext.ts';
import { useConversationAppearance } from '../conversationContext.ts';
import styles from './direct.module.css';

/**
 * Selects a boolean, so a card renders again only when the answer changes, not with every change
 * to the user. Without a user it is false.
 */
const useIsMine = (authorId: string) => useAuth(({ user }) => user?.id === authorId);

/**
 * With the name Sam, this reads 'You buzzed Sam' or 'Sam buzzed you'. Without a name, it reads
 * 'You buzzed them' or 'They buzzed you'.
 */
const BuzzCard: MessageCard = ({ message: { authorId } }) => {
  const { name } = useConversationAppearance();
  const isMine = useIsMine(authorId);
  return (
    <p className={styles.buzz} data-mine={isMine || undefined} title="Buzz">
      <BellRing aria-hidden="true" />
      <b>
        {isMine ? 'You buzzed ' : ''}
        <bdi>{name || (isMine ? 'them' : 'They')}</bdi>
        {isMine ? '' : ' buzzed you'}
      </b>
    </p>
  );
};

type InviteProps = {
  readonly icon: ReactNode;
  readonly title: string;
  readonly hint: string;
  readonly children: ReactNode;
};

const Invite = ({ icon, title, hint, children }: InviteProps) => (
  <section className={`card ${styles.invite}`}>
    <span className={styles.sign} aria-hidden="true">
      {icon}
    </span>
    <span className="grow">
      <b className="truncate">{title}</b>
      <small>{hint}</small>
    </span>
    {children}
  </section>
);

const DenInvite: MessageCard = ({ message: { attachmentUrl, attachmentName } }) => {
  // Skips the first part: 'a:42' gives the owner '42'. A missing URL or second part gives an empty
  // id, which disables the button.
  const [, ownerId = ''] = (attachmentUrl ?? '').split(':');
  // Compares the reader with the owner of the room, not with the author of the message.
  const isMine = useIsMine(ownerId);
  // 'Sam's room' becomes 'Sam'. If nothing is left, or there was no name, the visit uses 'Friend'.
  const visit = () =>
    useDenVisit.getState().visit(ownerId, (attachmentName ?? '').replace(/'s room$/, '') || 'Friend');
  return (
    <Invite
      icon="🏡"
      title={attachmentName || 'A cosy den'}
      hint="The owner approves each visit to their room"
    >
      {isDesktop && (
        <Button kind="warm" size="small" disabled={!ownerId} onClick={visit}>
          {isMine ? 'Open my room' : 'Ask to enter'}
        </Button>
      )}
      {!isDesktop && (
        <Button size="small" disabled title="Rooms are available on the desktop app">
          Open on desktop
        </Button>
      )}
    </Invite>
  );
};

const VoiceInvite: MessageCard = ({ message: { attachmentUrl, attachmentName } }) => {
  // 'a:7:9' gives server '7' and channel '9'. Join stays disabled unless both are there.
  const [, serverId = '', channelId = ''] = (attachmentUrl ?? '').split(':');
  return (
    <Invite
      icon={<Volume2 />}
      title={attachmentName || 'a voice channel'}
      hint="Sent an invite to join voice"
    >
      <Button
        kind="warm"
        size="small"
        disabled={!serverId || !channelId}
        onClick={() => useVoiceInvites.getState().go(serverId, channelId)}
      >
        Join
      </Button>
    </Invite>
  );
};

/** Components for attachments that aren't files, by media type. */
export const DIRECT_CARDS: Readonly<Partial<Record<string, MessageCard>>> = {
  [BUZZ_MIME]: BuzzCard,
  [DEN_INVITE_MIME]: DenInvite,
  [VOICE_INVITE_MIME]: VoiceInvite,
};
