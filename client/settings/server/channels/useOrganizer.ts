import { useState } from 'react';
import type { Channel, ChannelCategory, ChannelType, RoomTheme } from '#contract/places/servers.ts';
import { api } from '#core/requests/api.ts';
import { ApiError, WENT_WRONG } from '#core/requests/apiError.ts';
import { createChannel, reloadLists, showAccepted } from '#core/servers/serverLists.ts';
import {
  type Arrangement,
  moveCategoryStep,
  moveChannelStep,
  moveChannelToCategory,
  type Step,
} from './channelOrder.ts';

export type CategoryEdit = { readonly id: string; readonly name: string };
export type ChannelEdit = { readonly id: string; readonly name: string; readonly topic: string };

export type Organizer = ReturnType<typeof useOrganizer>;

/** What can be done with a server's channels and categories, and which of their editors is open: one of each at most. */
export function useOrganizer(serverId: string, known: Arrangement) {
  const [moved, setMoved] = useState<{ readonly from: Arrangement; readonly to: Arrangement } | null>(null);
  const isMoved = moved?.from.channels === known.channels && moved.from.categories === known.categories;
  const arrangement = isMoved ? moved.to : known;
  const [running, setRunning] = useState(0);
  const [error, setError] = useState<string | null>(null);
  const [categoryEdit, setCategoryEdit] = useState<CategoryEdit | null>(null);
  const [channelEdit, setChannelEdit] = useState<ChannelEdit | null>(null);
  /** The category or channel whose deletion waits for a second press. */
  const [deleting, setDeleting] = useState<string | null>(null);
  const isBusy = running > 0;

  /** Tells whether it worked. */
  async function run(request: () => Promise<unknown>): Promise<boolean> {
    setRunning(count => count + 1);
    setError(null);
    const failure = await request().then(
      () => null,
      error => (error instanceof ApiError ? error.message : WENT_WRONG),
    );
    setError(failure);
    setRunning(count => count - 1);
    return failure === null;
  }
  const change = (request: () => Promise<unknown>) =>
    run(async () => {
      await request();
      await reloadLists(serverId, 'channels');
    });

  /**
   * What is moved shows on this page at once, and stays so when the server refuses it, until the lists change. Everywhere
   * else it shows once the server has taken it.
   */
  function move(change: Partial<Arrangement>, request: () => Promise<unknown>): void {
    setMoved({ from: known, to: { ...arrangement, ...change } });
    void run(async () => {
      await request();
      showAccepted(serverId, change);
    });
  }

  return {
    arrangement,
    isBusy,
    error,
    categoryEdit,
    setCategoryEdit,
    channelEdit,
    setChannelEdit,
    deleting,
    setDeleting,

    createCategory: (name: string) => change(() => api.createCategory(serverId, name)),
    createChannel: (name: string, type: ChannelType, categoryId: string | null) =>
      change(() => createChannel(serverId, { name, type, categoryId })),

    /** A refused name stands in its field again, unless another one is being written there. */
    async saveCategory(edit: CategoryEdit) {
      setCategoryEdit(null);
      const name = edit.name.trim();
      if (!name) return;
      const isSaved = await change(() => api.renameCategory(serverId, edit.id, name));
      if (!isSaved) setCategoryEdit(current => current ?? edit);
    },
    async saveChannel(edit: ChannelEdit) {
      setChannelEdit(null);
      const [name, topic] = [edit.name.trim(), edit.topic.trim()];
      if (!name) return;
      const isSaved = await change(() => api.updateChannel(serverId, edit.id, { name, topic }));
      if (!isSaved) setChannelEdit(current => current ?? edit);
    },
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
      const next = isBusy ? undefined : moveChannelStep(arrangement, channel, step);
      if (next) move({ channels: next.entries }, () => api.reorderChannels(serverId, next.order));
    },
    moveToCategory(channel: Channel, categoryId: string | null) {
      const next = isBusy ? undefined : moveChannelToCategory(arrangement, channel, categoryId);
      if (next)
        move({ channels: next.entries }, () => api.moveChannel(serverId, channel.id, categoryId, next.order));
    },
    moveCategory(category: ChannelCategory, step: Step) {
      const next = isBusy ? undefined : moveCategoryStep(arrangement.categories, category.id, step);
      if (next) move({ categories: next.entries }, () => api.reorderCategories(serverId, next.order));
    },
  };
}
