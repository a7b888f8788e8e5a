import {
  createElement,
  Fragment,
  type KeyboardEvent,
  type ReactNode,
  type SyntheticEvent,
  useState,
} from 'react';
import type { PublicUser } from '#contract/people/session.ts';
import { InAppLink } from '#parts/links/InAppLink.tsx';
import { ProfileHover } from '#parts/profile/ProfileHover.tsx';
import { foldText } from '#rules/text/foldText.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import styles from './markup.module.css';
import type { Piece } from './parseMessage.ts';
import { parseMessage, withEmoji, withMentions } from './parseMessage.ts';

function Spoiler({ children }: { readonly children: ReactNode }) {
  const [isHidden, setHidden] = useState(true);
  // Keeps the same element, so that it still has the focus after a key has revealed the text.
  if (!isHidden) {
    return (
      <span className={styles.spoiler} tabIndex={-1}>
        {children}
      </span>
    );
  }

  const reveal = (event: SyntheticEvent) => {
    event.preventDefault();
    // Don't pass the click on to the message around the spoiler, which handles clicks, too.
    event.stopPropagation();
    setHidden(false);
  };
  const revealByKey = (event: KeyboardEvent) => {
    if (event.key === 'Enter' || event.key === ' ') reveal(event);
  };
  return (
    // biome-ignore lint/a11y/useSemanticElements: a button would not wrap with the text around it
    <span
      className={styles.spoiler}
      role="button"
      tabIndex={0}
      title="Spoiler — click to reveal"
      aria-label="Spoiler — click to reveal"
      onClick={reveal}
      onKeyDown={revealByKey}
    >
      <span>{children}</span>
    </span>
  );
}

/** Members by their user name, as returned by `foldText`. */
type MembersByName = ReadonlyMap<string, PublicUser>;

const Quote = ({ children }: { readonly children?: ReactNode }) => (
  <blockquote className={styles.quote} dir="auto">
    {children}
  </blockquote>
);

const ELEMENTS = {
  quote: Quote,
  strike: 's',
  bold: 'strong',
  underline: 'u',
  emphasis: 'em',
  spoiler: Spoiler,
} as const;

/** `selfNames` are the reader's user name and display name, as returned by `foldText`. */
function renderPieces(
  pieces: readonly Piece[],
  selfNames: readonly string[],
  members: MembersByName,
): ReactNode {
  const renderPiece = (piece: Piece): ReactNode => {
    if (typeof piece === 'string') return piece;
    if (piece.kind === 'link') return <InAppLink url={piece.url} />;
    if (piece.kind === 'code') return <code>{piece.text}</code>;
    if (piece.kind === 'mention') {
      const name = foldText(piece.name);
      const isMine = name === 'everyone' || selfNames.includes(name);
      const mentionClass = joinClasses('mentioned', !isMine && styles.other);
      const member = members.get(name);
      if (!member) return <span className={mentionClass}>@{piece.name}</span>;
      return (
        <ProfileHover person={member} tabIndex={-1} className={joinClasses(mentionClass, styles.member)}>
          @{member.displayName}
        </ProfileHover>
      );
    }
    return createElement(ELEMENTS[piece.kind], null, renderPieces(piece.inner, selfNames, members));
  };
  // The pieces are passed as arguments instead of an array. They need no keys, because their order never changes.
  return createElement(Fragment, null, ...pieces.map(renderPiece));
}

export const renderMessageContent = (
  content: string,
  selfNames: readonly string[],
  members: MembersByName,
): ReactNode => renderPieces(parseMessage(content, withMentions), selfNames, members);

const NOBODY: MembersByName = new Map();

/** Text with markup, but without mentions. */
export const RichText = ({ content }: { readonly content: string }) =>
  renderPieces(parseMessage(content, withEmoji), [], NOBODY);
