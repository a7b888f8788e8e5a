/*
 * Renders what a message says, from top to bottom: where it was forwarded from, its poll, its
 * text, and then a bot's card or link previews. The text takes one of three paths: jumbo text gets
 * its emoticons replaced and nothing more, while other text is rendered with or without mentions,
 * depending on the conversation's appearance.
 */
import { Forward } from 'lucide-react';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import type { Message } from '#core/messages/conversation.ts';
import { foldText } from '#rules/text/foldText.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { useConversationAppearance } from '../conversationContext.ts';
import { BotEmbedCard } from '../embeds/BotEmbedCard.tsx';
import { LinkEmbeds } from '../embeds/LinkEmbeds.tsx';
import { getJumboSize, replaceEmoticons } from '../markup/emoji.ts';
import { extractLinks } from '../markup/extractLinks.ts';
import { RichText, renderMessageContent } from '../markup/MessageText.tsx';
import { indexByUserName, type People, type Reader } from '../people.ts';
import styles from './message.module.css';
import { formatFullTime } from './times.ts';

const PollBlock = lazyComponent(() => import('../polls/PollBlock.tsx'), 'next');

type MessageBodyProps = {
  readonly message: Message;
  readonly people: People;
  readonly reader: Reader;
};

export function MessageBody({ message, people, reader }: MessageBodyProps) {
  const { hasMentions, hasDateTips } = useConversationAppearance();
  // A `forwardedFromName` of null means that the message was not forwarded. An empty one still
  // shows "Forwarded", but without a name.
  const { forwardedFromName, createdAt, editedAt } = message;
  const { content, poll, embed } = message;
  // A poll takes the place of the text. Emptying `text` also keeps the edit mark and the tooltip
  // away, because they belong to the text's element.
  const text = poll ? '' : content;
  // Null means normal size. Otherwise, the value is also the key of a class in the style sheet.
  const jumbo = getJumboSize(text);
  return (
    <>
      {forwardedFromName !== null && (
        <small className={styles.forwarded} title={`Forwarded from ${forwardedFromName}`}>
          <Forward className="icon-tiny" aria-hidden="true" /> Forwarded
          {forwardedFromName && ` · from ${forwardedFromName}`}
        </small>
      )}
      {poll && <PollBlock poll={poll} people={people} readerId={reader.id} />}
      {text && (
        <div
          // A new element after each edit, so that screen readers announce the text like a new message. See
          // `aria-relevant` in `RowTools`.
          key={editedAt}
          className={joinClasses('text', styles.text, jumbo !== null && `jumbo ${styles[jumbo]}`)}
          title={hasDateTips ? formatFullTime(createdAt) : 'Double-click to reply'}
        >
          {jumbo && replaceEmoticons(text)}
          {!jumbo && !hasMentions && <RichText content={text} />}
          {!jumbo && hasMentions && renderMessageContent(text, getNames(reader), indexByUserName(people))}
          {editedAt && <small className="dim"> (edited)</small>}
        </div>
      )}
      {embed && <BotEmbedCard embed={embed} />}
      {content && !poll && !embed && <LinkEmbeds urls={extractLinks(content)} />}
    </>
  );
}

/**
 * The reader goes by two names, and both are folded before they are handed to the renderer.
 * Defining this below the component works, because it is called only during rendering, after the
 * module has loaded.
 */
const getNames = ({ userName, displayName }: Reader) => [userName, displayName].map(foldText);
