/*
 * Shows the ideas as columns by status or as one list by votes, and hosts the dialogs that open
 * from them. The ideas come from the `ideas` store, which is reloaded when the board opens. Local
 * state holds what the user is doing: the view, the filter, the draft, and which idea is open,
 * dragged or about to be deleted. Cards and columns report to this state through callbacks, and
 * changes to ideas reach the screen through the store.
 */
import { Bell, BellOff, Plus, X } from 'lucide-react';
import { type MouseEvent, useEffect, useState } from 'react';
import { useAction } from '#core/actions/useAction.ts';
import { ignoreFailure } from '#core/async.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { useAuth } from '#core/session/auth.ts';
import { useSettings } from '#core/settings/settings.ts';
import type { SettingsRecord } from '#core/settings/settingsRecord.ts';
import { moveIdea } from '#core/suggestions/ideaChanges.ts';
import { type StatusRow, SUGGESTION_STATUSES, statusOf } from '#core/suggestions/suggestionRules.ts';
import { type Idea, ideas, setBoardOpen, useSuggestions } from '#core/suggestions/suggestions.ts';
import { Button } from '#ui/controls/Button.tsx';
import { CheckBox } from '#ui/controls/CheckBox.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Segmented } from '#ui/controls/Segmented.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { Failure } from '#ui/notices/Failure.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { canDelete, compareSuggestions, isFinished } from './boardRules.ts';
import styles from './ideas.module.css';
import { NewIdeaForm, NO_IDEA } from './NewIdeaForm.tsx';
import { StatusChip } from './StatusChip.tsx';
import { SuggestionCard } from './SuggestionCard.tsx';
import { SuggestionColumn } from './SuggestionColumn.tsx';
import {
  createClearRequest,
  SuggestionConfirm,
  type SuggestionConfirmRequest,
} from './SuggestionConfirm.tsx';
import { SuggestionDetail } from './SuggestionDetail.tsx';

type View = 'board' | 'top' | 'roadmap';

export default function SuggestionsBoard({ onClose }: { onClose(): void }) {
  const { data, error } = ideas.store();
  // Until the first load is done there are no items and no moderator rights, so moderator controls
  // don't flash up.
  const { items = [], canModerate = false } = data ?? {};
  const { changeError } = useSuggestions();
  const userId = useAuth(state => state.user?.id);
  const [view, setView] = useState<View>('board');
  const [onlyMine, setOnlyMine] = useState(false);
  // Holds just the columns that have been toggled. A status without an entry counts as collapsed.
  const [unfolded, setUnfolded] = useState<Partial<Record<StatusRow['id'], boolean>>>({});
  const [isWriting, setWriting] = useState(false);
  // Kept here rather than in the form, which is unmounted when hidden, so that the draft isn't
  // lost.
  const [newIdea, setNewIdea] = useState(NO_IDEA);
  // Also outlives the form, so a running post and its error are still known when the form is shown
  // again.
  const posting = useAction();
  // The id, not the idea, because a stored idea would go stale when the list is reloaded.
  const [openId, setOpenId] = useState<string | null>(null);
  const [draggedId, setDraggedId] = useState<string | null>(null);
  const [ask, setAsk] = useState<SuggestionConfirmRequest | null>(null);

  // Runs once per mount. The cleanup tells the store that the board is closed, whichever way it
  // was closed.
  useEffect(() => {
    setBoardOpen(true);
    void ideas.reload();
    return () => setBoardOpen(false);
  }, []);

  const isMine = ({ authorId }: Idea) => authorId === userId;
  // Shared by the cards and the detail dialog, so that both offer the same actions for an idea.
  const getPermissions = (item: Idea) => {
    const mine = isMine(item);
    return { mine, canModerate, canDelete: canDelete(item, { isMine: mine, canModerate }) };
  };
  // `sort` changes its array in place. `filter` has already made a new one, so the store's own
  // items keep their order.
  const shown = items.filter(item => !onlyMine || isMine(item)).sort(compareSuggestions);
  // Looked up on each render, so that the open idea shows changes by others, and closes if it is deleted.
  const open = items.find(({ id }) => id === openId);

  // Used in the columns and in the list by votes. Cards can be dragged in that list too, but no
  // column is there to take them.
  const card = (item: Idea) => (
    <SuggestionCard
      key={item.id}
      item={item}
      {...getPermissions(item)}
      dragging={item.id === draggedId}
      onOpen={() => setOpenId(item.id)}
      onDragStart={() => setDraggedId(item.id)}
      onDragEnd={() => setDraggedId(null)}
      ask={setAsk}
    />
  );
  const column = (status: StatusRow) => {
    // Taken from `shown`, so it follows the "My suggestions" filter. The clear request gets this
    // same array, including cards hidden by collapsing: with five finished ideas and three
    // visible, it covers all five.
    const inside = shown.filter(item => statusOf(item.status).id === status.id);
    return (
      <SuggestionColumn
        key={status.id}
        status={status}
        items={inside}
        isUnfolded={unfolded[status.id] ?? false}
        onUnfold={isUnfolded => setUnfolded({ ...unfolded, [status.id]: isUnfolded })}
        onClear={
          canModerate && isFinished(status.id) && inside.length > 0
            ? () => setAsk(createClearRequest(status, inside))
            : undefined
        }
        takesDrop={canModerate && draggedId !== null}
        onDrop={() => {
          // The card's `dragend` isn't enough, as a card that moves to another column is mounted
          // anew and its old element may not get the event.
          setDraggedId(null);
          // Still the id from this render, because the state update above doesn't change the
          // constant.
          if (draggedId) void ignoreFailure(moveIdea(draggedId, status.id), 'the board shows the error');
        }}
      >
        {card}
      </SuggestionColumn>
    );
  };
  // `data` and `error` are checked separately, so a failed reload can show its message above ideas
  // that are already loaded. The roadmap view keeps the statuses 1 to 3 and leaves out 0 and 4.
  // The confirmation comes last, since it can be opened from the detail dialog as well as from the
  // board.
  return (
    <>
      <Dialog
        title={
          <>
            Ideas
            <small className={styles.subtitle}>Suggest features, vote and follow the roadmap</small>
          </>
        }
        label="Ideas"
        className={styles.ideas}
        onClose={onClose}
        end={
          <>
            <Segmented
              label="View"
              value={view}
              onChange={setView}
              choices={[
                ['board', 'Board'],
                ['top', 'Top voted'],
                ['roadmap', 'Roadmap'],
              ]}
            />
            <AlertsButton />
            <Button
              kind={isWriting ? undefined : 'primary'}
              aria-expanded={isWriting}
              onClick={() => setWriting(!isWriting)}
            >
              <Plus className="icon-small" />
              New idea
            </Button>
            <IconButton autoFocus label="Close suggestions" data-tip="Close" onClick={onClose}>
              <X />
            </IconButton>
          </>
        }
      >
        <CheckBox label="My suggestions" checked={onlyMine} onChange={setOnlyMine} />
        {isWriting && (
          <NewIdeaForm
            idea={newIdea}
            onChange={setNewIdea}
            posting={posting}
            onClose={() => setWriting(false)}
          />
        )}
        {error && <Failure text={error} onRetry={ideas.reload} />}
        {changeError && !open && <OutcomeLine isError text={changeError.text} />}
        {!data && !error && <p role="status">Loading…</p>}
        {data && view === 'top' && (
          <div className={`scroll ${styles.top}`}>
            {shown.map(item => (
              <div key={item.id}>
                <StatusChip status={item.status} />
                {card(item)}
              </div>
            ))}
            {shown.length === 0 && <p className={styles.nothing}>Nothing here yet.</p>}
          </div>
        )}
        {data && view !== 'top' && (
          <div className={styles.columns}>
            {SUGGESTION_STATUSES.filter(({ id }) => view === 'board' || (id >= 1 && id <= 3)).map(column)}
          </div>
        )}
      </Dialog>
      {open && (
        <SuggestionDetail
          key={open.id}
          item={open}
          {...getPermissions(open)}
          onImage={(path, title) => openDialog('photoViewer', { url: getMediaUrl(path), name: title })}
          onClose={() => setOpenId(null)}
          ask={setAsk}
        />
      )}
      {ask && <SuggestionConfirm ask={ask} onClose={() => setAsk(null)} />}
    </>
  );
}

/**
 * The `Record` type demands an entry for each setting, so a new alert mode doesn't compile until
 * it has its texts here.
 */
const ALERTS: Readonly<Record<SettingsRecord['suggestionAlerts'], readonly [mode: string, tip: string]>> = {
  all: ['All', 'Alerts: everything'],
  mine: ['Mine', 'Alerts: only my ideas and votes'],
  off: ['Off', 'Suggestion alerts are muted'],
};

/**
 * Shows the current alert setting and opens the menu for changing it. It reads the setting from
 * the store, so the icon and the tip follow the choice by themselves.
 */
function AlertsButton() {
  const alerts = useSettings(state => state.suggestionAlerts);
  const [mode, tip] = ALERTS[alerts];
  const choose = ({ currentTarget }: MouseEvent) => {
    const { left, bottom } = currentTarget.getBoundingClientRect();
    // Viewport coordinates, 6 pixels below the button and aligned with its left edge: a bottom of
    // 40 gives a `y` of 46.
    openDialog('suggestionAlerts', { x: left, y: bottom + 6 });
  };
  return (
    <IconButton label={`Suggestion alerts: ${mode}`} data-tip={tip} aria-haspopup="menu" onClick={choose}>
      {alerts === 'off' ? <BellOff /> : <Bell />}
    </IconButton>
  );
}
