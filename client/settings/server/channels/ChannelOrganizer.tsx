/*
 * Draws a server's channels grouped by category and lets the user change both. Once both lists
 * have loaded, they go to a single organizer, which holds the arrangement, the drafts, the error
 * and the busy state for the whole page. Channels without a category come first, then the
 * categories by position, each with its rows and a form for adding a channel. Headings and rows
 * never change the lists themselves: they call the organizer and are drawn again from its
 * arrangement.
 */
import { Check, Pencil, Plus } from 'lucide-react';
import { type ReactNode, useRef, useState } from 'react';
import type { ChannelCategory } from '#contract/places/servers.ts';
import { useLoadedList } from '#core/servers/serverLists.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { focusNear } from '#ui/layers/focus/focusNear.ts';
import { isTypingOutside } from '#ui/layers/focus/isTypingOutside.ts';
import { Tag } from '#ui/marks/Tag.tsx';
import { Failure } from '#ui/notices/Failure.tsx';
import { Outcome } from '#ui/notices/Outcome.tsx';
import { createFieldKeyHandler } from '../fieldKeys.ts';
import { NAME_MAX_LENGTH } from '../OverviewPage.tsx';
import { AddChannel } from './AddChannel.tsx';
import { Arrows } from './Arrows.tsx';
import { ChannelRow } from './ChannelRow.tsx';
import { type Arrangement, channelGroup, sortByPosition } from './channelOrder.ts';
import styles from './channels.module.css';
import { DeleteButton } from './DeleteButton.tsx';
import { type Organizer, useOrganizer } from './useOrganizer.ts';

/**
 * Creates, renames, sorts and deletes a server's channels and categories. Everyone on the server sees changes immediately.
 */
export function ChannelOrganizer({ serverId }: { serverId: string }) {
  const { data: channels, ...channelsLoad } = useLoadedList(serverId, 'channels');
  const { data: categories, ...categoriesLoad } = useLoadedList(serverId, 'categories');
  // One message stands for both lists. If both are already loaded, the groups stay visible below
  // an error, and the loading text appears only while a list is missing and nothing has failed.
  const error = channelsLoad.error || categoriesLoad.error;
  return (
    <section className={styles.organizer}>
      <h3 className="visually-hidden">Channels & Categories</h3>
      {error && <Failure text={error} onRetry={channelsLoad.reload} />}
      {channels && categories ? (
        <Groups serverId={serverId} known={{ channels, categories }} />
      ) : (
        !error && (
          <p className="hint" role="status">
            Loading…
          </p>
        )
      )}
    </section>
  );
}

type GroupsProps = {
  serverId: string;
  known: Arrangement;
};

function Groups({ serverId, known }: GroupsProps) {
  // Created once for all groups. A change in one group therefore disables the controls in the
  // others, and one error line at the end serves them all.
  const organizer = useOrganizer(serverId, known);
  const { arrangement, error, isBusy, newCategory } = organizer;
  /**
   * The group in which the form for a new channel is open. `to` is its category, or null for channels without one. Each
   * press on "Add channel" opens a new form.
   */
  const [adding, setAdding] = useState<{ readonly to: string | null; readonly press: number } | null>(null);
  // Sorted once here because the order matters in several places: it sets the order of the groups,
  // decides which category is first or last for the arrows, and orders the choices in each row's
  // category list.
  const categories = sortByPosition(arrangement.categories);

  // Draws one group, with null standing for channels without a category. Only one form can be
  // open: pressing in group A gives press 1, and pressing in group B before closing gives press 2
  // there, which closes the form in A. A second press in the same group also raises the number,
  // and the new key gives an empty form.
  const group = (categoryId: string | null, head: (addButton: ReactNode) => ReactNode) => (
    <Group
      key={categoryId}
      arrangement={{ channels: arrangement.channels, categories }}
      categoryId={categoryId}
      organizer={organizer}
      head={head}
      adding={adding?.to === categoryId ? adding.press : null}
      onAdd={() => setAdding({ to: categoryId, press: (adding?.press ?? 0) + 1 })}
      onAdded={() => setAdding(null)}
    />
  );
  return (
    <>
      <p className="hint">
        Choose Channel type beside a text channel to configure Chat or Table for everyone. Bot channels always
        use Chat.
      </p>
      <p className="hint">
        Group channels into categories, rename or delete them, add channels, and reorder with the arrows — no
        dragging needed. Everyone in the server sees changes instantly.
      </p>
      <form
        className={styles.newCategory}
        onSubmit={event => {
          // Without this the browser would submit the form itself and reload the page. Using a
          // form lets Enter in the field create the category as well as the button.
          event.preventDefault();
          void organizer.createCategory();
        }}
      >
        <Field
          counted
          size="small"
          className="grow"
          aria-label="New category name"
          placeholder="New category name"
          maxLength={NAME_MAX_LENGTH}
          value={newCategory}
          onChange={event => organizer.setNewCategory(event.target.value)}
        />
        <Button type="submit" disabled={isBusy || !newCategory.trim()}>
          Create category
        </Button>
      </form>
      {group(null, addButton => (
        <>
          <b className="heading grow">Uncategorized</b>
          {addButton}
        </>
      ))}
      {categories.map((category, index) =>
        group(category.id, addButton => (
          <CategoryHead
            category={category}
            isFirst={index === 0}
            isLast={index === categories.length - 1}
            organizer={organizer}
            addButton={addButton}
          />
        )),
      )}
      {error && <Outcome isError text={error} />}
    </>
  );
}

type GroupProps = {
  arrangement: Arrangement;
  /**
   * Null for the group of channels without a category.
   */
  categoryId: string | null;
  organizer: Organizer;
  /** Renders the group's heading. Receives the button that adds a channel. */
  head(addButton: ReactNode): ReactNode;
  /** Number of the press that opened the form for a new channel. Null while the form is closed. */
  adding: number | null;
  onAdd(): void;
  onAdded(): void;
};

/** Channels of a category, with text channels first. Voice channels are sorted separately. */
function Group({ arrangement, categoryId, organizer, head, adding, onAdd, onAdded }: GroupProps) {
  const { channels, categories } = arrangement;
  // The group makes this button itself and hands it to the heading, so it holds the reference
  // needed to return the focus there when the form closes.
  const addButton = useRef<HTMLButtonElement>(null);
  // Two lists, text and then voice, so first and last are counted within a type. With two text
  // channels and one voice channel, the second text channel cannot move down, and the voice
  // channel is both first and last.
  const groups = (['Text', 'Voice'] as const).map(type => channelGroup(channels, categoryId, type));
  // The selector includes `body` because the focus falls there when the control that had it goes
  // away. A focus in any other place is left alone.
  const stopAdding = () => {
    // After a delayed response, the user may already be somewhere else. So only move the focus if it
    // is in the form that closes.
    if (document.activeElement?.matches(`body, .${styles.add} *`)) focusNear(addButton.current);
    onAdded();
  };
  return (
    <div className={styles.group}>
      <header>
        {head(
          <Button ref={addButton} size="small" kind="quiet" onClick={onAdd}>
            <Plus className="icon-small" />
            Add channel
          </Button>,
        )}
      </header>
      <ul>
        {groups.flatMap(group =>
          group.map((channel, index) => (
            <ChannelRow
              key={channel.id}
              channel={channel}
              categories={categories}
              isFirst={index === 0}
              isLast={index === group.length - 1}
              organizer={organizer}
            />
          )),
        )}
      </ul>
      {groups.every(group => group.length === 0) && <p className="hint">No channels yet.</p>}
      {adding !== null && (
        <AddChannel key={adding} organizer={organizer} categoryId={categoryId} onClose={stopAdding} />
      )}
    </div>
  );
}

type CategoryHeadProps = {
  category: ChannelCategory;
  isFirst: boolean;
  isLast: boolean;
  organizer: Organizer;
  addButton: ReactNode;
};

function CategoryHead({ category, isFirst, isLast, organizer, addButton }: CategoryHeadProps) {
  // A category for bots keeps its arrows but gets no rename or delete button.
  const { id, name, isBots } = category;
  const { editedCategory, editCategory } = organizer;
  // The organizer holds one draft at a time, so starting to rename another category turns this
  // heading back into plain text.
  const edited = editedCategory?.id === id ? editedCategory : null;
  const editButton = useRef<HTMLButtonElement>(null);
  // The focus moves first, while the field still exists. Leaving removes the field, and the focus
  // would be lost with it. The button stays in place and merely changes from Save to Rename.
  const close = (leave: () => void) => {
    editButton.current?.focus();
    leave();
  };
  // The field closes right away instead of waiting for the server's answer.
  const save = () => close(organizer.saveCategory);
  return (
    <>
      {edited ? (
        <Field
          // Don't take the focus from someone who is typing elsewhere: if the server refuses the name, the
          // field opens again by itself.
          autoFocus={!isTypingOutside()}
          size="small"
          className="grow"
          aria-label="Category name"
          maxLength={NAME_MAX_LENGTH}
          value={edited.name}
          onChange={event => editCategory({ ...edited, name: event.target.value })}
          onKeyDown={createFieldKeyHandler(save, () => close(() => editCategory(null)))}
        />
      ) : (
        <b className="heading grow truncate" title={name}>
          {name}
          {isBots && (
            <span title="Auto-managed category for bot channels">
              {' '}
              <Tag>Auto</Tag>
            </span>
          )}
        </b>
      )}
      <Arrows
        up="Move category up"
        down="Move category down"
        isFirst={isFirst}
        isLast={isLast}
        isBusy={organizer.isBusy}
        onMove={step => organizer.moveCategory(category, step)}
      />
      {addButton}
      {!isBots && (
        <>
          <IconButton
            ref={editButton}
            label={edited ? 'Save' : 'Rename category'}
            onClick={() => (edited ? save() : editCategory({ id, name }))}
          >
            {edited ? <Check /> : <Pencil />}
          </IconButton>
          <DeleteButton
            label="Delete category"
            id={id}
            organizer={organizer}
            onDelete={organizer.deleteCategory}
          />
        </>
      )}
    </>
  );
}
