/*
 * Shows one idea in a dialog, with its text and images on one side and the actions on the other.
 * The idea and the permissions come from the parent on each render, so the dialog follows changes
 * in the store without a copy of its own. Votes go directly to the store, status changes go
 * through `RoadmapForm`, and a deletion is handed to the parent for confirmation.
 */
import { ChevronUp, Trash2, X } from 'lucide-react';
import { pressOnce } from '#core/input/pressOnce.ts';
import { useKnownPerson } from '#core/people/person.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { vote } from '#core/suggestions/ideaChanges.ts';
import { statusOf } from '#core/suggestions/suggestionRules.ts';
import { type Idea, useSuggestions } from '#core/suggestions/suggestions.ts';
import { longDate } from '#core/text/format.ts';
import { getAvatarProps } from '#parts/avatarProps.ts';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { Avatar } from '#ui/people/Avatar.tsx';
import styles from './detail.module.css';
import { RoadmapForm } from './RoadmapForm.tsx';
import { StatusChip } from './StatusChip.tsx';
import { createDeleteRequest, type SuggestionConfirmRequest } from './SuggestionConfirm.tsx';

type SuggestionDetailProps = {
  item: Idea;
  /**
   * Only adds "(you)" after the author's name. What the user may do depends on the two flags
   * below.
   */
  mine: boolean;
  canModerate: boolean;
  /**
   * Can change while the dialog is open: an author loses the button as soon as the idea's status
   * is no longer 0.
   */
  canDelete: boolean;
  /**
   * Receives the stored path, not an address that can be loaded. The parent passes it through
   * `getMediaUrl`, as the thumbnails here do.
   */
  onImage(path: string, title: string): void;
  onClose(): void;
  /**
   * Nothing here closes the dialog after a deletion. It disappears when the parent no longer finds
   * the idea among its items.
   */
  ask(request: SuggestionConfirmRequest): void;
};

/** Shows an idea in full. Moderators can change its status here. */
export function SuggestionDetail(props: SuggestionDetailProps) {
  const { item, mine, canModerate, canDelete, onImage, onClose, ask } = props;
  const { id, title, body, images, statusNote, voted, votes } = item;
  // May be missing, in which case the avatar is drawn from the name stored with the idea. The name
  // in the text comes from the idea either way.
  const author = useKnownPerson(item.authorId);
  // The board shows this error too, but is covered by this dialog.
  const error = useSuggestions(({ changeError }) => (changeError?.id === id ? changeError.text : ''));
  // The visible title is the status chip, so `label` names the dialog after the idea instead.
  // Images use their path as key, which requires the paths within one idea to be unique.
  return (
    <Dialog
      title={<StatusChip status={item.status} />}
      label={title}
      className={styles.detail}
      onClose={onClose}
      end={
        <IconButton autoFocus label="Close suggestion" data-tip="Close" onClick={onClose}>
          <X />
        </IconButton>
      }
    >
      <div>
        <h3 className="heading">{title}</h3>
        <p className={styles.by}>
          <Avatar {...(author ? getAvatarProps(author) : { name: item.authorName })} size={28} />
          <span>
            Suggested by <bdi>{item.authorName}</bdi>
            {mine && ' (you)'} · {longDate.format(new Date(item.createdAt))}
          </span>
        </p>
        {statusNote && (
          <p className={styles.note}>
            <span aria-hidden="true">{statusOf(item.status).icon}</span>
            {statusNote}
          </p>
        )}
        <p className={`text ${styles.body}`}>{body || 'No description.'}</p>
        {images.length > 0 && (
          <div className={styles.images}>
            {images.map((path, index) => (
              <button
                key={path}
                type="button"
                aria-label={`View image ${index + 1} of ${images.length}`}
                onClick={() => onImage(path, title)}
              >
                <img src={getMediaUrl(path)} alt="" draggable={false} />
              </button>
            ))}
          </div>
        )}
      </div>
      <aside>
        <Button
          kind="warm"
          size="large"
          block
          aria-pressed={voted}
          onClick={() => pressOnce(`vote ${id}`, () => vote(id))}
        >
          <ChevronUp />
          {voted ? 'Upvoted' : 'Upvote'} · {votes}
        </Button>
        {canModerate && <RoadmapForm item={item} />}
        {error && <OutcomeLine isError text={error} />}
        {canDelete && (
          <Button kind="danger" size="small" onClick={() => ask(createDeleteRequest(item))}>
            <Trash2 className="icon-small" />
            Delete
          </Button>
        )}
      </aside>
    </Dialog>
  );
}
