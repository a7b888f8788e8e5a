/*
 * Shows the conversation of a call in a side panel and selects it in the social store whenever the
 * id changes.
 */
import { useEffect } from 'react';
import DmChat from '#chat/DmChat.tsx';
import type { PublicUser } from '#contract/people/session.ts';
import { useSocial } from '#core/messages/social.ts';
import { useCall } from '../stores/call.ts';
import styles from './callScreen.module.css';

interface CallChatProps {
  conversationId: string;
  other: PublicUser;
}

/** What the two write to each other, beside their call. */
export function CallChat({ conversationId, other }: CallChatProps) {
  // `void` drops the result of `selectConvo`, because React accepts nothing but a clean-up
  // function from an effect.
  useEffect(() => void useSocial.getState().selectConvo(conversationId), [conversationId]);
  return (
    <aside className={`sheet ${styles.chat}`} aria-label="Call chat">
      <DmChat
        key={conversationId}
        conversationId={conversationId}
        other={other}
        onClose={useCall.getState().toggleChat}
      />
    </aside>
  );
}
