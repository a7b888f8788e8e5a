/*
 * Builds the members sidebar: a header with the head count and invite button, the stage of online
 * people, and two tabs with people and activity. `MembersPanel` reads the member list and the
 * presence sets once and passes both down, so the stage, counts and groups agree within a render.
 * `Lists` owns the tabs and the loading and error states, and `People` sorts members into role
 * groups, offline people and bots. Nothing is counted or listed until both the members and their
 * presence are known.
 */
import { UserPlus, X } from 'lucide-react';
import { type ReactNode, useMemo, useState } from 'react';
import type { ServerMember } from '#contract/places/servers.ts';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { showInviteCode, useInviting } from '#core/navigation/inviteCode.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { MEMBERS_OVER_CHAT, useMediaQuery } from '#core/page/widths.ts';
import { compareNames } from '#core/people/person.ts';
import { presenceOf, useIsPresenceKnown, usePresenceSets } from '#core/people/presence.ts';
import { useCurrentServer, usePermissions } from '#core/servers/currentServer.ts';
import { useCurrentList, useIsServerKnown, useLoadedList } from '#core/servers/serverLists.ts';
import { useSettings } from '#core/settings/settings.ts';
import { useActivityHistory } from '#parts/activity/useActivityHistory.ts';
import { getHeadCountText } from '#parts/headCount.ts';
import { ResizableSidebar } from '#parts/ResizableSidebar.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Tabs } from '#ui/controls/Tabs.tsx';
import { LiveDot } from '#ui/marks/LiveSigns.tsx';
import { Failure } from '#ui/notices/Failure.tsx';
import { Skeleton } from '#ui/notices/Skeleton.tsx';
import { LongList } from '#ui/rows/LongList.tsx';
import { FoldingLabel } from '#ui/rows/SectionLabel.tsx';
import { HangingOut } from './HangingOut.tsx';
import { MemberRow } from './MemberRow.tsx';
import styles from './members.module.css';
import { groupOnlineByRole } from './roleGroups.ts';

const ActivityTab = lazyComponent(() => import('./ActivityTab.tsx'), 'soon');

/** The members of the current server, grouped by role and by who is online. */
export default function MembersPanel() {
  const server = useCurrentServer();
  const members = useCurrentList('members');
  const presence = usePresenceSets();
  const canInvite = usePermissions()?.canInvite;
  // True while an invite is being made for whichever server, not just for the one shown.
  const isInviting = useInviting(state => state.serverId !== null);
  const isAside = useMediaQuery(MEMBERS_OVER_CHAT);
  const isServerKnown = useIsServerKnown('members');
  // Both are required. With members but no presence yet, everyone would be listed as offline for a
  // moment.
  const isKnown = useIsPresenceKnown() && isServerKnown;
  const { online } = presence;
  const side = useSettings(state => state.membersSide);
  // The stage gets people only. The lists below get all members, because they have a section for
  // bots.
  const people = useMemo(() => members.filter(({ isBot }) => !isBot), [members]);
  // Hides the panel only once it is certain that there is no server. Until then the frame stays,
  // with placeholder rows in it. The return has to follow the hooks above, or their number would
  // change between renders.
  if (isServerKnown && !server) return null;

  return (
    <ResizableSidebar panel="members" side={side} className={styles.panel}>
      <aside className={`sheet ${styles.sheet}`} aria-label="Your people">
        <header className={styles.head}>
          <div className="grow">
            <h2 className="heading truncate">Your people</h2>
            <small className="truncate">{isKnown ? getHeadCountText(members, online) : '\u00a0'}</small>
          </div>
          {server && canInvite && (
            <Button
              size="small"
              kind="warm"
              data-tip="Create invite code"
              aria-label="Invite"
              busy={isInviting && 'Invite'}
              onClick={() => showInviteCode(server.id)}
            >
              <UserPlus className="icon-small" />
              <span className={styles.label}>Invite</span>
            </Button>
          )}
          {isAside && (
            <IconButton label="Close members" onClick={useNavigation.getState().closeDrawers}>
              <X />
            </IconButton>
          )}
        </header>
        {/* The stage stays mounted when the server changes. The lists below are mounted again. */}
        <HangingOut online={isKnown ? people.filter(({ id }) => online.has(id)) : undefined} />
        <Lists
          key={server?.id}
          serverId={server?.id ?? ''}
          members={members}
          presence={presence}
          isKnown={isKnown}
        />
      </aside>
    </ResizableSidebar>
  );
}

type PeopleProps = {
  members: readonly ServerMember[];
  presence: ReturnType<typeof usePresenceSets>;
};

type ListsProps = PeopleProps & {
  serverId: string;
  isKnown: boolean;
};

/**
 * The parent uses the server's id as the key, so a change of server starts again with the People
 * tab and all sections unfolded.
 */
function Lists({ serverId, members, presence, isKnown }: ListsProps) {
  // Memoized so that `useActivityHistory` receives the same set until the members change. Its size
  // also gives the number on the People tab: 10 members with 2 bots make 8 people.
  const botIds = useMemo(() => new Set(members.flatMap(({ id, isBot }) => (isBot ? [id] : []))), [members]);
  // Read here and not in `ActivityTab`, because the tab's label needs the number of entries and
  // the live dot even while the People tab is open.
  const history = useActivityHistory('server', serverId, members, botIds);
  const { error, reload } = useLoadedList(serverId || null, 'members');
  const [tab, setTab] = useState<'people' | 'activity'>('people');
  return (
    <>
      <Tabs
        label="Your people"
        className={styles.tabs}
        value={tab}
        onChange={setTab}
        tabs={[
          [
            'people',
            <>
              People <small>{isKnown && members.length - botIds.size}</small>
            </>,
          ],
          [
            'activity',
            <>
              Activity <small>{isKnown && history.entries.length}</small>
              {history.entries.some(({ playing }) => playing) && <LiveDot />}
            </>,
          ],
        ]}
      />
      <div
        // Each tab has its own key, so that its list starts at the top.
        key={tab}
        role="tabpanel"
        aria-label={tab === 'people' ? 'People' : 'Activity'}
        className={`scroll ${styles.list}`}
      >
        {!isKnown && (error ? <Failure text={error} onRetry={reload} /> : <Skeleton rows={6} />)}
        {isKnown && tab === 'people' && <People members={members} presence={presence} />}
        {isKnown && tab === 'activity' && <ActivityTab {...history} />}
      </div>
    </>
  );
}

/** Online people by their highest role, then offline people, then bots. */
function People({ members, presence }: PeopleProps) {
  // The three lists don't overlap: `groupOnlineByRole` skips bots and people who are offline,
  // `offline` takes the remaining people, and `bots` takes the bots whatever their presence. A new
  // filter in one of them needs its counterpart in the others, or members disappear or show up
  // twice.
  const { online } = presence;
  const groups = useMemo(() => groupOnlineByRole(members, online), [members, online]);
  // `filter` returns a new array, so sorting in place leaves the shared `members` list in its
  // order.
  const offline = useMemo(
    () => members.filter(({ id, isBot }) => !isBot && !online.has(id)).sort(compareNames),
    [members, online],
  );
  const bots = useMemo(() => members.filter(({ isBot }) => isBot).sort(compareNames), [members]);
  // Shared by all sections. Bots are passed as online without a look at their presence, so their
  // rows are not styled as offline.
  const rows = (listed: readonly ServerMember[]) => (
    <LongList
      items={listed}
      getText={({ displayName }) => displayName}
      row={member => (
        <li key={member.id}>
          <MemberRow member={member} status={member.isBot ? 'online' : presenceOf(member.id, presence)} />
        </li>
      )}
    />
  );
  // Bots don't count here: a server where only bots are online has no groups and shows "Online ·
  // 0".
  return (
    <>
      {groups.length === 0 && (
        <section>
          <h3 className="section-label">Online · 0</h3>
          <p className={styles.quiet}>A quiet moment. Your people appear here when online.</p>
        </section>
      )}
      {groups.map(group => (
        <section key={group.key}>
          <h3 className="section-label">
            {group.color ? (
              <span className="ink truncate" style={{ '--role': group.color }}>
                {group.label}
              </span>
            ) : (
              group.label
            )}
            {` · ${group.members.length}`}
          </h3>
          {rows(group.members)}
        </section>
      ))}
      {offline.length > 0 && <Folding label={`Offline · ${offline.length}`}>{rows(offline)}</Folding>}
      {bots.length > 0 && <Folding label={`Apps & helpers · ${bots.length}`}>{rows(bots)}</Folding>}
    </>
  );
}

/**
 * Keeps its own fold state, which is not stored. Closing removes the rows from the page instead of
 * hiding them. Changing tabs replaces the keyed tab panel around this section, so it is open again
 * on return.
 */
function Folding({ label, children }: { label: string; children: ReactNode }) {
  const [isOpen, setIsOpen] = useState(true);
  return (
    <section>
      <FoldingLabel open={isOpen} onClick={() => setIsOpen(!isOpen)}>
        {label}
      </FoldingLabel>
      {isOpen && children}
    </section>
  );
}
