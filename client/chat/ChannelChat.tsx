import { ChevronDown } from 'lucide-react';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import type { User } from '#contract/people/session.ts';
import type { Channel } from '#contract/places/servers.ts';
import type { ChannelMessage } from '#contract/talk/messages.ts';
import { mediaUrl } from '#core/origins.ts';
import styles from './channelChat.module.css';
import { Composer, type ComposerHandle } from './composer/Composer.tsx';
import { MessageList, type MessageListHandle } from './list/MessageList.tsx';
import type { MessageActions } from './message/messageActions.ts';
import type { People } from './people.ts';
import { TypingLine } from './TypingLine.tsx';
import { useFileDrop } from './useFileDrop.ts';
import { useJumpRequests } from './useJumpRequests.ts';

const NOTICE_MS = 2_400;

export interface ChannelChatProps {
  readonly channel: Channel;
  readonly currentUser: User;
  /** The others who are writing. */
  readonly typingNames: readonly string[];
  readonly usersById: People;
}

/** A text channel: what was said, and where to answer. It begins afresh for every channel: give it the channel's id as key. */
export function ChannelChat({ channel, currentUser, typingNames, usersById }: ChannelChatProps) {
  const list = useRef<MessageListHandle>(null);
  const composer = useRef<ComposerHandle>(null);
  const [follows, setFollows] = useState(true);
  const [editingId, setEditingId] = useState<number | null>(null);
  const [replyTo, setReplyTo] = useState<ChannelMessage | null>(null);
  /** An object of its own for every notice, so that the same text shows for its whole time again. */
  const [notice, setNotice] = useState<{ readonly text: string } | null>(null);

  const [actions] = useState<MessageActions>(() => ({
    reply(message) {
      setReplyTo(message);
      composer.current?.focus();
    },
    edit(messageId) {
      setEditingId(messageId);
      if (messageId === null) composer.current?.focus();
    },
    async jumpTo(messageId) {
      const problem = await list.current?.jumpTo(messageId);
      if (problem) setNotice({ text: problem });
    },
  }));

  const follow = useCallback(() => list.current?.follow(), []);

  useEffect(() => {
    if (!notice) return;
    const timer = setTimeout(setNotice, NOTICE_MS, null);
    return () => clearTimeout(timer);
  }, [notice]);

  useJumpRequests(channel.id, actions.jumpTo);

  const { id, userName, displayName } = currentUser;
  const reader = useMemo(() => ({ id, userName, displayName }), [id, userName, displayName]);
  const { isDragging, handlers } = useFileDrop(files => composer.current?.addFiles(files));
  const background = channel.backgroundUrl && `url(${JSON.stringify(mediaUrl(channel.backgroundUrl))})`;

  return (
    <section className={styles.chat} aria-label={`#${channel.name}`} {...handlers}>
      {background && <div className={styles.background} style={{ '--picture': background }} />}
      <MessageList
        ref={list}
        channel={channel}
        people={usersById}
        reader={reader}
        editingId={editingId}
        actions={actions}
        onFollow={setFollows}
      />
      <TypingLine names={typingNames} />
      <div className={styles.foot}>
        {!follows && (
          <button
            type="button"
            className={`float jump ${styles.jump}`}
            title="Jump to the latest messages"
            onClick={() => list.current?.goToEnd()}
          >
            Jump to Present <ChevronDown className="s" />
          </button>
        )}
        <p className={styles.notice} role="status">
          {notice?.text}
        </p>
        <Composer
          ref={composer}
          channel={channel}
          people={usersById}
          replyTo={replyTo}
          onReplyTo={setReplyTo}
          onSend={follow}
        />
      </div>
      {isDragging && (
        <div className={styles.drop}>
          <span className="float">Drop files to attach</span>
        </div>
      )}
    </section>
  );
}
