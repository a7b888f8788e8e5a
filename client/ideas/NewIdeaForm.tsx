/*
 * Lets the user write a suggestion, attach images and post it. The draft and the action that runs
 * the work both belong to the parent, and the form only edits them through `onChange` and
 * `posting`. Images are uploaded as soon as they are picked, and the draft keeps just their paths,
 * which are sent along with the text on posting. Posting and uploading share one action, told
 * apart by the names "post" and "images".
 */
import { Plus, X } from 'lucide-react';
import { type ChangeEvent, type Dispatch, type FormEvent, type SetStateAction, useRef } from 'react';
import type { useAction } from '#core/actions/useAction.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { createIdea } from '#core/suggestions/ideaChanges.ts';
import { SUGGESTION_BODY_MAX, SUGGESTION_MAX_IMAGES, SUGGESTION_TITLE_MAX } from '#rules/suggestionLimits.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field, TextArea } from '#ui/controls/Field.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { attachSuggestionImages, SUGGESTION_IMAGE_TYPES } from './attachSuggestionImages.ts';
import styles from './newIdea.module.css';

/**
 * `images` holds paths of uploaded images. A path also serves as the React key and as the way to
 * find the image to remove.
 */
type NewIdea = {
  readonly title: string;
  readonly body: string;
  readonly images: readonly string[];
};

/**
 * The empty draft, used again to clear the form after a successful post.
 */
export const NO_IDEA: NewIdea = { title: '', body: '', images: [] };

type NewIdeaFormProps = {
  readonly idea: NewIdea;
  readonly onChange: Dispatch<SetStateAction<NewIdea>>;
  /** Posts the idea and uploads its images. */
  readonly posting: ReturnType<typeof useAction>;
  /**
   * Called after a successful post and by Cancel. Cancel doesn't clear the draft, so the parent
   * still has it when the form is shown again.
   */
  onClose(): void;
};

/** The board keeps the state of this form, so that uploads continue while it is hidden. */
export function NewIdeaForm({ idea, onChange, posting, onClose }: NewIdeaFormProps) {
  const { title, body, images } = idea;
  // Merges into the latest draft, not the one from this render. If an upload adds a path while the
  // user types a title, both changes survive.
  const edit = (change: Partial<NewIdea>) => onChange(now => ({ ...now, ...change }));
  const { isBusyWith, error, setOutcome, run } = posting;
  // While posting, the fields are read-only and images can't be added or removed, so what is on
  // screen stays what was sent.
  const isPosting = isBusyWith('post');
  const isUploading = isBusyWith('images');
  const picker = useRef<HTMLInputElement>(null);

  const post = async (event: FormEvent) => {
    event.preventDefault();
    // The same conditions that disable the submit button. A title of nothing but spaces counts as
    // empty, and waiting for the uploads keeps an idea from being posted without some of its
    // images.
    if (isUploading || !title.trim()) return;
    const create = async () => {
      // The draft is cleared only once this has succeeded. If it throws, the next line is skipped
      // and the user's text and images remain for another try.
      await createIdea(title.trim(), body.trim(), images);
      onChange(NO_IDEA);
    };
    // Closes only if the action succeeded. After a failure the form stays open, with the error
    // beside the buttons.
    if (await run({ errorText: 'Something went wrong.', changed: 'post' }, create)) onClose();
  };
  const attach = ({ currentTarget }: ChangeEvent<HTMLInputElement>) => {
    // Copied into an array first, because clearing the input on the next line also empties its
    // file list.
    const files = [...(currentTarget.files ?? [])];
    currentTarget.value = ''; // So that picking the same file again counts as a change.
    // `attached` is the number of images at the time of picking. The count may change during the
    // upload, so the limit is applied again to the current list whenever a path is added, and
    // paths beyond it are dropped.
    const attachAll = () =>
      attachSuggestionImages(files, {
        attached: images.length,
        // Images may have been removed during the upload, so add to the current ones.
        onAttached: path =>
          onChange(now => ({ ...now, images: [...now.images, path].slice(0, SUGGESTION_MAX_IMAGES) })),
        // Puts a refusal in the same error line that failed posts and uploads use.
        onRefused: text => setOutcome({ text, isError: true }),
      });
    // Not awaited, since nothing follows it. The name "images" is what makes `isUploading` true,
    // which shows "Uploading…" and holds back posting, while the text can still be edited.
    void run({ errorText: 'Something went wrong.', changed: 'images' }, attachAll);
  };
  return (
    <form className={`card ${styles.form}`} onSubmit={post}>
      <Field
        autoFocus
        aria-label="Title"
        placeholder="Short title, e.g. “Dark mode for rooms”"
        maxLength={SUGGESTION_TITLE_MAX}
        readOnly={isPosting}
        value={title}
        onChange={event => edit({ title: event.target.value })}
      />
      <TextArea
        className={styles.body}
        aria-label="Details"
        placeholder="Why would it help? (optional)"
        rows={3}
        maxLength={SUGGESTION_BODY_MAX}
        counted
        readOnly={isPosting}
        value={body}
        onChange={event => edit({ body: event.target.value })}
      />
      <div className={styles.images}>
        {images.map((path, index) => (
          <span key={path}>
            {/* biome-ignore lint/a11y/noRedundantAlt: the number tells the images apart */}
            <img src={getMediaUrl(path)} alt={`Attached image ${index + 1}`} />
            <IconButton
              label={`Remove image ${index + 1}`}
              disabled={isPosting}
              onClick={() => edit({ images: images.filter(one => one !== path) })}
            >
              <X className="icon-tiny" />
            </IconButton>
          </span>
        ))}
        {images.length < SUGGESTION_MAX_IMAGES && (
          <Button
            size="small"
            disabled={isPosting}
            busy={isUploading && 'Uploading…'}
            onClick={() => picker.current?.click()}
          >
            <Plus className="icon-small" />
            Add images
          </Button>
        )}
        <small>
          {images.length}/{SUGGESTION_MAX_IMAGES} images
        </small>
        <input ref={picker} type="file" hidden multiple accept={SUGGESTION_IMAGE_TYPES} onChange={attach} />
      </div>
      <footer>
        {error && <OutcomeLine isError text={error} />}
        <Button data-back kind="quiet" onClick={onClose}>
          Cancel
        </Button>
        <Button
          type="submit"
          kind="primary"
          disabled={isUploading || !title.trim()}
          busy={isPosting && 'Posting…'}
        >
          Post suggestion
        </Button>
      </footer>
    </form>
  );
}
