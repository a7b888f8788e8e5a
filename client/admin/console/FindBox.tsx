/*
 * Searches accounts and servers as the owner types and opens the chosen one in its tab. The
 * trimmed text drives `useSearchResults`, `findOptions` turns text and results into one flat list,
 * and arrow keys, pointer and Enter act on an index into that list. An address skips the search
 * and leads to the audit log instead. The focus stays in the text field while options are
 * highlighted, so `aria-activedescendant` tells screen readers which one is current.
 */
import { Search, ShieldCheck } from 'lucide-react';
import { type KeyboardEvent, type RefObject, useId, useState } from 'react';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { formatCount } from '#core/text/format.ts';
import { Field } from '#ui/controls/Field.tsx';
import { adminApi, SEARCH_PAUSE_MS } from '../adminApi.ts';
import { Face, ServerFace } from '../parts/Face.tsx';
import type { AdminCall } from '../session/adminSession.ts';
import { KeyCap } from './ConsoleNav.tsx';
import styles from './find.module.css';
import { type FindOption, findOptions, isAddress } from './findOptions.ts';
import type { AdminTarget } from './sections.ts';

type FindBoxProps = {
  readonly run: AdminCall;
  readonly input: RefObject<HTMLInputElement | null>;
  go(target: AdminTarget): void;
};

const MIN_QUERY_LENGTH = 2;

const useSearchResults = (run: AdminCall, query: string) =>
  useLoaded(query.length < MIN_QUERY_LENGTH || isAddress(query) ? null : query, {
    async load() {
      // Both requests start together, and if either fails the whole load fails, so one half is
      // never returned without the other.
      const [{ users }, { servers }] = await Promise.all([
        run(token => adminApi.adminUsers(token, query, 'all')),
        run(token => adminApi.adminServers(token, query)),
      ]);
      return { users, servers };
    },
    pauseMs: SEARCH_PAUSE_MS,
  });

/** Finds any account, server or address from anywhere in the console. */
export function FindBox({ run, input, go }: FindBoxProps) {
  const listId = useId();
  const [text, setText] = useState('');
  // Follows the focus of the field. Options cancel the mouse press because a blur would set this
  // to false and remove the list before the click could reach it.
  const [isOpen, setIsOpen] = useState(false);
  const [position, setPosition] = useState(0);
  const query = text.trim();
  const found = useSearchResults(run, query);
  const options = findOptions(query, found.data);
  // Results can shrink after the highlight has moved, so the stored position is clamped on each
  // render: position 6 with 3 options selects 2. With no options it is 0, where `options[0]` is
  // undefined and Enter chooses nothing.
  const selected = Math.max(0, Math.min(position, options.length - 1));
  const isListed = isOpen && query.length >= MIN_QUERY_LENGTH;
  const getOptionId = (index: number) => `${listId}-${index}`;

  const clear = () => {
    setText('');
    setPosition(0);
    setIsOpen(false);
  };
  // Each target has a second key beside `tab`, so `go` restarts the tab even if it is already
  // open.
  const choose = (option: FindOption) => {
    if (option.kind === 'address') go({ tab: 'events', events: { filter: 'all', ip: option.ip } });
    else if (option.kind === 'account') go({ tab: 'users', select: option.user.id });
    else go({ tab: 'servers', select: option.server.id });
    clear();
    // The console ignores its shortcuts while a text field has the focus, so leaving the field
    // makes the number keys work again.
    input.current?.blur();
  };
  // Enter and Escape are left alone during an input method's composition, where they belong to the
  // text being composed.
  const onKeyDown = (event: KeyboardEvent) => {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    const option = options[selected];
    if (step) setPosition(Math.max(0, Math.min(options.length - 1, selected + step)));
    else if (event.nativeEvent.isComposing) return;
    else if (event.key === 'Enter' && option) choose(option);
    // If the field is empty, the console handles Escape.
    else if (event.key === 'Escape' && text) clear();
    else return;
    event.preventDefault();
  };
  return (
    <div className={styles.find}>
      <Field
        ref={input}
        size="small"
        type="search"
        role="combobox"
        aria-label="Find an account, server or address"
        aria-expanded={isListed}
        aria-controls={listId}
        aria-activedescendant={isListed && options.length > 0 ? getOptionId(selected) : undefined}
        placeholder="Find a person, server or IP address"
        maxLength={64}
        autoComplete="off"
        spellCheck={false}
        icon={<Search className="icon-small" />}
        end={!text && <KeyCap>/</KeyCap>}
        value={text}
        onFocus={() => setIsOpen(true)}
        onBlur={() => setIsOpen(false)}
        onChange={event => {
          setText(event.target.value);
          // The old highlight belonged to the old results, so typing starts again at the first
          // option.
          setPosition(0);
          setIsOpen(true);
        }}
        onClear={clear}
        onKeyDown={onKeyDown}
      />
      {isListed && (
        <div id={listId} role="listbox" aria-label="Search results" className={`float ${styles.list}`}>
          {options.map((option, index) => (
            // Pressing an option leaves the focus in the text field.
            // biome-ignore lint/a11y/useKeyWithClickEvents: the text field handles the keys
            <div
              key={getKey(option)}
              id={getOptionId(index)}
              role="option"
              tabIndex={-1}
              aria-selected={index === selected}
              className={styles.option}
              onPointerMove={() => setPosition(index)}
              onMouseDown={event => event.preventDefault()}
              onClick={() => choose(option)}
            >
              <Option option={option} />
            </div>
          ))}
          {options.length === 0 && <p>{found.data ? 'Nothing matches.' : found.error || 'Searching…'}</p>}
        </div>
      )}
    </div>
  );
}

/**
 * Keys follow the item instead of its index, so React can match rows when the results change.
 */
const getKey = (option: FindOption) =>
  option.kind === 'address' ? option.ip : option.kind === 'account' ? option.user.id : option.server.id;

function Option({ option }: { readonly option: FindOption }) {
  switch (option.kind) {
    case 'address':
      return (
        <>
          <span className={styles.glyph} aria-hidden="true">
            <ShieldCheck className="icon-small" />
          </span>
          <Texts title={`Follow ${option.ip}`} text="Everything this address did, in the audit log" />
        </>
      );
    case 'account': {
      const { displayName, userName, avatarUrl, disabled } = option.user;
      return (
        <>
          <Face name={displayName} url={avatarUrl} />
          <Texts title={displayName} text={`@${userName} · account${disabled ? ' · disabled' : ''}`} />
        </>
      );
    }
    case 'server': {
      const { name, iconUrl, members } = option.server;
      return (
        <>
          <ServerFace name={name} url={iconUrl} />
          <Texts title={name} text={`server · ${formatCount(members, 'member')}`} />
        </>
      );
    }
  }
}

const Texts = ({ title, text }: { readonly title: string; readonly text: string }) => (
  <span className="grow">
    <b className="truncate">{title}</b>
    <small className="truncate">{text}</small>
  </span>
);
