/*
 * Holds the search text and passes it down to the channel list, which is given nothing else. The
 * text lives in this component's state, so typing renders the sidebar but not the columns beside
 * it, and the search is lost when the sidebar unmounts.
 */
import { Search } from 'lucide-react';
import { useState } from 'react';
import { Field } from '../../../ui/controls/Field.tsx';
import { ChannelList } from './ChannelList.tsx';
import styles from './sidebar.module.css';

/** The current server: what it is, its channels and who sits in them. */
export function Sidebar() {
  const [search, setSearch] = useState('');
  return (
    <aside className={`sheet ${styles.side}`} aria-label="Channels">
      <div className={`scroll ${styles.list}`}>
        <Field
          size="sm"
          type="search"
          icon={<Search className="s" />}
          aria-label="Find a channel"
          placeholder="Search channels"
          value={search}
          onChange={event => setSearch(event.target.value)}
        />
        <ChannelList search={search} />
      </div>
    </aside>
  );
}
