/*
 * Searches the messages of one server by text, author, channel and attachment, and lists what was
 * found. Filters, the running request and its results live together in a store outside the
 * component, under the server's id. Typing only changes the filters, and submitting the form
 * starts the search. Changing the channel or the file box searches again at once if there are
 * results. Each answer is accepted only if its request is still the newest.
 */
import { type FormEvent, useEffect, useRef } from 'react';
import { create } from 'zustand';
import type { ChannelMessage } from '#contract/chat/messages.ts';
import { api } from '#core/requests/api.ts';
import { useCurrentList } from '#core/servers/serverLists.ts';
import { formatCount } from '#core/text/format.ts';
import { Button } from '#ui/controls/Button.tsx';
import { CheckBox } from '#ui/controls/CheckBox.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { SearchField } from '#ui/controls/SearchField.tsx';
import { EmptyHint } from '#ui/notices/EmptyHint.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { FoundMessage } from '../FoundMessage.tsx';
import styles from '../tools.module.css';
import type { AllChannelsTabProps } from './tabProps.ts';

type Filters = {
  /**
   * Kept as typed, with its spaces. Trimming happens only for the request, so the field doesn't
   * change under the user's hands.
   */
  readonly q: string;
  readonly from: string;
  /** Empty to search all channels. */
  readonly channelId: string;
  readonly hasAttachment: boolean;
};

type Search = Filters & {
  /** The newest request, until it is answered. */
  readonly running?: Promise<readonly ChannelMessage[]> | null;
  /**
   * Undefined until a search has succeeded, which is different from an empty list: the first shows
   * the introduction, the second says that nothing was found.
   */
  readonly results?: readonly ChannelMessage[];
  readonly error: string;
};

/**
 * A shared constant, because the selector below returns it for a server without a search. A new
 * object each time would look like a changed state to the store.
 */
const NO_SEARCH: Search = { q: '', from: '', channelId: '', hasAttachment: false, error: '' };

/** The last search in each server. It is still there when the user returns from one result to open the next. */
const useSearches = create<Readonly<Record<string, Search>>>()(() => ({}));

type MessageSearchTabProps = AllChannelsTabProps & {
  readonly serverId: string;
};

export function MessageSearchTab({ serverId, channelNames, people, onJump }: MessageSearchTabProps) {
  // Reads the store at the moment of the call. The values from the render would be out of date
  // right after `change` and after waiting for an answer.
  const getSearch = () => useSearches.getState()[serverId] ?? NO_SEARCH;
  const { q, from, channelId, hasAttachment, running, results, error } = useSearches(
    searches => searches[serverId] ?? NO_SEARCH,
  );
  // The store merges only its top level. Other servers' searches therefore stay, but this server's
  // entry has to be spread by hand or its remaining fields would be lost.
  const change = (changed: Partial<Search>) =>
    useSearches.setState({ [serverId]: { ...getSearch(), ...changed } });
  const textChannels = useCurrentList('channels').filter(({ type }) => type === 'Text');

  const field = useRef<HTMLInputElement>(null);
  useEffect(() => {
    // If the user is moving through the tabs with the keyboard, the focus stays there.
    if (document.activeElement?.matches('[role="tab"]:focus-visible')) return;
    field.current?.focus();
    // Selects the text of the last search, so that typing replaces it.
    field.current?.select();
  }, []);

  const search = async () => {
    const filters = getSearch();
    const request = api.searchMessages(serverId, {
      ...filters,
      q: filters.q.trim(),
      // Names start with `@` in profiles and mentions, so the user may type it.
      from: filters.from.trim().replace(/^@/, ''),
    });
    // Earlier results stay in the store while the new request runs, and also if it fails. Only the
    // old error is cleared.
    change({ running: request, error: '' });
    // Both ways of ending become a change to the state, so a failed request doesn't reject
    // `search`.
    const outcome = await request.then(
      found => ({ results: found }),
      () => ({ error: 'Search failed. Please try again.' }),
    );
    // Drops late answers. If A is still running when B starts, `running` holds B, so A's answer is
    // ignored whenever it comes, and B's is stored. As the store outlives the tab, an answer also
    // counts after the tab is closed.
    if (getSearch().running === request) change({ running: null, ...outcome });
  };
  /** Searches again if there are results. Otherwise they would not match the filters shown. */
  const choose = (changed: Partial<Filters>) => {
    // Has to come before `search`, which takes its filters from the store.
    change(changed);
    // An empty list counts as results too, so loosening a filter after finding nothing searches
    // again. Before the first results, the new filter waits for the form to be submitted.
    if (results) void search();
  };
  const submit = (event: FormEvent) => {
    // Keeps the browser from submitting the form itself, which would load the page again.
    event.preventDefault();
    void search();
  };
  return (
    <>
      <form className={styles.find} onSubmit={submit}>
        <SearchField
          label="Search text"
          placeholder="Search messages…"
          value={q}
          onChange={text => change({ q: text })}
          ref={field}
        />
        <div className={styles.pair}>
          <Field
            size="small"
            placeholder="from: name"
            aria-label="From user"
            value={from}
            onChange={({ currentTarget }) => change({ from: currentTarget.value })}
          />
          <Select
            size="small"
            aria-label="Channel"
            value={channelId}
            onChange={id => choose({ channelId: id })}
            choices={[
              { value: '', text: 'All channels' },
              ...textChannels.map(({ id, name }) => ({ value: id, text: `#${name}` })),
            ]}
          />
        </div>
        <div className={styles.last}>
          <CheckBox
            label="Has file"
            checked={hasAttachment}
            onChange={isChecked => choose({ hasAttachment: isChecked })}
          />
          {/* Not `disabled` while searching, because the next press searches for the new text. */}
          <Button type="submit" kind="primary" aria-busy={Boolean(running)}>
            {running ? 'Searching…' : 'Search'}
          </Button>
        </div>
      </form>
      <p className="visually-hidden" role="status">
        {results && !running && !error && `${formatCount(results.length, 'message')} found`}
      </p>
      <div className={`scroll ${styles.list}`}>
        {!running && !results && !error ? (
          <EmptyHint
            emoji="🔎"
            text={
              <>
                Search every channel in this server.
                <br />
                Add a name or channel to narrow it down.
              </>
            }
          />
        ) : (
          <Loaded
            from={{ data: results, error, reload: search }}
            loading={null}
            empty={<EmptyHint emoji="🍃" text="No messages found." />}
          >
            {messages => (
              <>
                <span className={styles.count}>{formatCount(messages.length, 'result')}</span>
                {messages.map(message => (
                  <FoundMessage
                    key={message.id}
                    message={message}
                    channelName={channelNames.get(message.channelId)}
                    people={people}
                    onJump={() => onJump(message)}
                  />
                ))}
              </>
            )}
          </Loaded>
        )}
      </div>
    </>
  );
}
