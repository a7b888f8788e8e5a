import { type Dispatch, type SetStateAction, useState } from 'react';
import type { Channel, ChannelCategory, RoomTheme } from '#contract/places/servers.ts';
import { ALWAYS_RUN, useAction } from '#core/actions/useAction.ts';
import { api } from '#core/requests/api.ts';
import { UNKNOWN_ERROR_TEXT } from '#core/requests/failure.ts';
import { reloadLists } from '#core/servers/serverLists.ts';
import {
  type Arrangement,
  moveCategoryStep,
  moveChannelStep,
  moveChannelToCategory,
  type Step,
} from './channelOrder.ts';

/** The channel or category that is being edited, with its texts. Categories have no topic. */
type Edited = { readonly id: string; readonly name: string; readonly topic?: string };

export type Organizer = ReturnType<typeof useOrganizer>;

/**
 * Actions for a server's channels and categories, and the state of their editors. One category and one
 * channel can be edited at a time.
 */
export function useOrganizer(serverId: string, known: Arrangement) {
  const [moved, setMoved] = useState<{ readonly from: Arrangement; readonly to: Arrangement } | null>(null);
  const isMoved = moved?.from.channels === known.channels && moved.from.categories === known.categories;
  const arrangement = isMoved ? moved.to : known;
  const { busy: isBusy, error, run } = useAction();
  const [newCategory, setNewCategory] = useState('');
  const [editedCategory, editCategory] = useState<Edited | null>(null);
  const [editedChannel, editChannel] = useState<Edited | null>(null);
  /** ID of the category or channel whose deletion waits for a second press. */
  const [deleting, setDeleting] = useState<string | null>(null);

  /** Resolves to true if the change succeeded. */
  const change = (request: () => Promise<unknown>) =>
    run({ errorText: UNKNOWN_ERROR_TEXT, changed: ALWAYS_RUN }, () =>
      request().finally(() => reloadLists(serverId, 'channels')),
    );

  /**
   * Closes the editor, then saves. If saving fails, the editor opens again with the typed texts, unless
   * another one is already open.
   */
  async function saveTexts(
    edited: Edited | null,
    edit: Dispatch<SetStateAction<Edited | null>>,
    send: (edited: Edited) => Promise<unknown>,
  ): Promise<void> {
    edit(null);
    const name = edited?.name.trim();
    if (!edited || !name) return;
    if (!(await change(() => send({ ...edited, name })))) edit(open => open ?? edited);
  }

  /**
   * Shows a move on this page immediately. If the server refuses the move, it stays visible until the lists change. Other
   * pages show it once the server has accepted it.
   */
  function move(shown: Partial<Arrangement>, send: () => Promise<unknown>): void {
    if (isBusy) return;
    setMoved({ from: known, to: { ...arrangement, ...shown } });
    void change(send).then(isDone => isDone && setMoved(null));
  }

  return {
    run,
    arrangement,
    isBusy,
    error,
    serverId,
    newCategory,
    setNewCategory,
    editedCategory,
    editCategory,
    editedChannel,
    editChannel,
    deleting,
    setDeleting,

    async createCategory() {
      const name = newCategory.trim();
      const create = () =>
        api.createCategory(serverId, name).finally(() => reloadLists(serverId, 'channels'));
      if (name && (await run({ errorText: UNKNOWN_ERROR_TEXT }, create)))
        setNewCategory(now => (now === newCategory ? '' : now));
    },
    saveCategory: () =>
      saveTexts(editedCategory, editCategory, ({ id, name }) => api.renameCategory(serverId, id, name)),
    saveChannel: () =>
      saveTexts(editedChannel, editChannel, ({ id, name, topic = '' }) =>
        api.updateChannel(serverId, id, { name, topic: topic.trim() }),
      ),
    setRoomTheme: (channelId: string, roomTheme: RoomTheme) =>
      change(() => api.updateChannel(serverId, channelId, { roomTheme })),

    deleteCategory(categoryId: string) {
      setDeleting(null);
      void change(() => api.deleteCategory(serverId, categoryId));
    },
    deleteChannel(channelId: string) {
      setDeleting(null);
      void change(() => api.deleteChannel(serverId, channelId));
    },

    moveChannel(channel: Channel, step: Step) {
      const next = moveChannelStep(arrangement, channel, step);
      if (next) move({ channels: next.entries }, () => api.reorderChannels(serverId, next.order));
    },
    moveToCategory(channel: Channel, categoryId: string | null) {
      const next = moveChannelToCategory(arrangement, channel, categoryId);
      if (next)
        move({ channels: next.entries }, () => api.moveChannel(serverId, channel.id, categoryId, next.order));
    },
    moveCategory(category: ChannelCategory, step: Step) {
      const next = moveCategoryStep(arrangement.categories, category.id, step);
      if (next) move({ categories: next.entries }, () => api.reorderCategories(serverId, next.order));
    },
  };
}
