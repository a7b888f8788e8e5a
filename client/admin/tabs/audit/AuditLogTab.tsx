/*
 * Shows the audit log as a list narrowed by a category, one account and one address. The three
 * narrowing values are local state, seeded from the scope passed in, and together they form the
 * key under which the log is loaded, so changing one starts a new first page. Clicking an address
 * in a row sets the address filter, which brings up a chip to clear it and a button to block it
 * after a confirmation. Older entries are fetched by cursor and appended to the page already
 * shown.
 */
import { X } from 'lucide-react';
import { useState } from 'react';
import type { AuditFilter } from '#contract/installation/adminRecords.ts';
import type { Opaque } from '#contract/opaque.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Segmented } from '#ui/controls/Segmented.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { adminApi } from '../../adminApi.ts';
import type { AuditScope } from '../../console/sections.ts';
import { useConfirm } from '../../parts/AskDialog.tsx';
import { EventList } from '../../parts/EventList.tsx';
import { WAITING } from '../../parts/LoadedView.tsx';
import { LoadOlder } from '../../parts/LoadOlder.tsx';
import { TabPage, Toolbar } from '../../parts/TabPage.tsx';
import type { AdminCall } from '../../session/adminSession.ts';
import styles from './audit.module.css';

/**
 * Pairs of the value sent to the server and the text on its button, in display order.
 */
const FILTERS: readonly (readonly [AuditFilter, string])[] = [
  ['all', 'Everything'],
  ['breach', 'Break-in signs'],
  ['alerts', 'Alerts'],
  ['signins', 'Sign-ins'],
  ['uploads', 'Uploads'],
  ['reports', 'Reports'],
  ['unlock', 'Unlocks'],
  ['actions', 'Console changes'],
  ['views', 'Account views'],
  ['denied', 'Blocked access'],
];

/**
 * Sent with the block request below. The button further down spells out "30 days" in its own text,
 * so the two have to change together.
 */
const BLOCK_DAYS = 30;

type AuditLogTabProps = { readonly run: AdminCall; readonly initial: AuditScope };

export function AuditLogTab({ run, initial }: AuditLogTabProps) {
  // The initial scope is read on the first render and not followed afterwards; a later change of
  // the prop alone leaves these three states as they are.
  const [filter, setFilter] = useState(initial.filter);
  const [user, setUser] = useState(initial.user);
  const [ip, setIp] = useState(initial.ip);
  const { ask, dialog } = useConfirm();
  // Names one combination of filters. It has to cover each value that page() sends, or changing
  // that value would not load a new list. It also keys LoadOlder, which is therefore mounted
  // afresh for every new combination.
  const question = JSON.stringify([filter, user?.id, ip]);
  // Without a cursor this asks for the newest page; with the id of an entry it asks for what comes
  // before that entry.
  const page = (before?: Opaque) =>
    run(token => adminApi.adminEvents(token, filter, before, { user: user?.id, ip }));
  const log = useLoaded(question, { load: () => page(), lingers: true });

  const block = (range: string) =>
    ask({
      title: `Block ${range}?`,
      body: 'Every request from this address is refused at once: no sign-in, no chat, no files. You can unblock it from the Blocked tab.',
      label: 'Block address',
      reason: true,
      // An empty reason is replaced by a fixed text, so the stored block still tells where it came
      // from.
      run: reason =>
        run(token =>
          adminApi.adminBlockAddress(token, range, reason || 'Blocked from the audit log', BLOCK_DAYS),
        ),
    });
  return (
    <TabPage isEarlier={log.isEarlier}>
      <Toolbar>
        <Segmented
          className={styles.filters}
          label="Show"
          value={filter}
          onChange={setFilter}
          choices={FILTERS}
        />
      </Toolbar>
      {(user || ip) && (
        <div className={styles.scope}>
          {user && (
            <span className="chip">
              Account @{user.name}
              <button type="button" aria-label="Show every account" onClick={() => setUser(undefined)}>
                <X className="icon-tiny" />
              </button>
            </span>
          )}
          {ip && (
            <>
              <span className="chip">
                Address <code>{ip}</code>
                <button type="button" aria-label="Show every address" onClick={() => setIp(undefined)}>
                  <X className="icon-tiny" />
                </button>
              </span>
              <Button kind="danger" size="small" onClick={() => block(ip)}>
                Block this address for 30 days
              </Button>
            </>
          )}
        </div>
      )}
      <Loaded from={{ ...log, data: log.data?.events }} loading={WAITING} empty={<EventList events={[]} />}>
        {events => <EventList events={events} onIp={setIp} />}
      </Loaded>
      <LoadOlder
        key={question}
        when={log.data?.more}
        onLoad={() =>
          log.extend(async shown => {
            // The last entry shown is the cursor. If the list is empty, the id is undefined and
            // the request is the same as for the first page.
            const older = await page(shown.events.at(-1)?.id);
            return { events: [...shown.events, ...older.events], more: older.more };
          })
        }
      />
      <p className="hint">
        Click an address to follow it through the log. Entries can't be edited or deleted here, and are kept
        for 90 days.
      </p>
      {dialog}
    </TabPage>
  );
}
