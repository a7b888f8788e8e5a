/*
 * Shows a join notice as a message row, with a greeting picked by the message's id and a button
 * that sends a wave to the conversation. Whether the reader has waved is kept in the component's
 * own state, which hides the button and brings it back if sending fails.
 */
import { useState } from 'react';
import type { Message } from '#core/messages/conversation.ts';
import { formatMessageTime } from '#core/text/format.ts';
import { useToday } from '#core/time/useClock.ts';
import { cleanName } from '#rules/text/cleanName.ts';
import { Button } from '#ui/controls/Button.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { showChatFailure } from '../chatNotices.ts';
import { useConversation } from '../conversationContext.ts';
import styles from './message.module.css';

/**
 * The id modulo the number of lines picks one, so a message keeps its greeting on every render:
 * with 8 lines, id 10 gives index 2, `Say hello! 👋`. Adding or removing a line changes the
 * greetings of existing messages.
 */
const WELCOME_LINES = [
  'We hope you brought pizza. 🍕',
  'Glad you could make it!',
  'Say hello! 👋',
  'Everyone, look busy!',
  "You're the newest member — welcome aboard!",
  'Let the good times roll. 🎉',
  'A big round of applause! 👏',
  'Welcome to the party!',
];

/** The notice that someone has joined the server, with a button that sends a wave. */
export function JoinMessage({ message }: { readonly message: Message }) {
  const { id, content, createdAt } = message;
  // The content of a join message holds the name. The author's display name steps in if nothing is
  // left after cleaning.
  const name = cleanName(content) || message.authorDisplayName;
  const conversation = useConversation();
  const today = useToday();
  const [hasWaved, setWaved] = useState(false);
  const wave = async () => {
    // Set before the request, so that the button is gone while it runs and can't send a second
    // wave.
    setWaved(true);
    try {
      await conversation.send('👋');
    } catch (failure) {
      setWaved(false);
      showChatFailure(conversation, 'Could not send your wave.', failure);
    }
  };
  return (
    <article className={joinClasses('message first', styles.join)} data-mid={id} tabIndex={-1}>
      <span aria-hidden="true">→</span>
      <p>
        Welcome, <b>{name}</b>. {WELCOME_LINES[id % WELCOME_LINES.length]}
        {'\u2002'}
        <time dateTime={createdAt}>{formatMessageTime(createdAt, today)}</time>
      </p>
      {!hasWaved && (
        <Button kind="warm" size="small" title="Send a wave" onClick={wave}>
          👋 Wave to say hi!
        </Button>
      )}
    </article>
  );
}
