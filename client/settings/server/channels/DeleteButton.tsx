/*
 * Swaps a trash button for a Delete and Cancel pair once it is pressed, and calls `onDelete` only
 * from the Delete button. Which button is asking is kept in the organizer's single `deleting` ID,
 * so pressing another trash button withdraws the first question.
 */
import { Trash2, X } from 'lucide-react';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { InPlace } from '../InPlace.tsx';
import styles from './channels.module.css';
import type { Organizer } from './useOrganizer.ts';

type DeleteButtonProps = {
  label: string;
  id: string;
  organizer: Organizer;
  /**
   * Gets the `id` prop back. Clearing `organizer.deleting` is left to this handler.
   */
  onDelete(id: string): void;
};

/** Deletes a category or channel after a second press. */
export const DeleteButton = ({ label, id, organizer, onDelete }: DeleteButtonProps) => (
  <InPlace
    className={styles.controls}
    isAsking={organizer.deleting === id}
    onCancel={() => organizer.setDeleting(null)}
    question={
      <>
        <Button size="small" kind="danger" busy={organizer.isBusy && 'Delete'} onClick={() => onDelete(id)}>
          Delete
        </Button>
        <IconButton data-cancel label="Cancel" onClick={() => organizer.setDeleting(null)}>
          <X />
        </IconButton>
      </>
    }
  >
    <IconButton label={label} onClick={() => organizer.setDeleting(id)}>
      <Trash2 />
    </IconButton>
  </InPlace>
);
