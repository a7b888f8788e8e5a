import { useState } from 'react';
import { flushSync } from 'react-dom';
import type { Channel, ChannelCategory, RoomTheme } from '#contract/places/servers.ts';
import { ALWAYS_RUN, useAction } from '#core/actions/useAction.ts';
import { api } from '#core/requests/api.ts';
import { reloadLists } from '#core/servers/serverLists.ts';
import { useEdit } from '#parts/forms/useEdit.ts';
import { useSendField } from '#parts/forms/useSendField.tsx';
import {
  type Arrangement,
  moveCategoryStep,
  moveChannelStep,
  moveChannelToCategory,
  type Step,
} from './channelOrder.ts';

type Texts = { readonly name: string; readonly topic: string };

/**
 * State of the editor for the name and topic of a channel, or the name of a category. Only one of each kind can be open.
 */
function useEditor(kind: string, getStored: (id: string | null) => Partial<Channel> | undefined) {
  const [openId, open] = useState<string | null>(null);
  const { name, topic } = getStored(openId) ?? {};
  return { openId, open, ...useEdit<Texts>(`${kind} ${openId}`, { name: name ?? '', topic: topic ?? '' }) };
}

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
  const newCategory = useSendField(
    `new category in ${serverId}`,
    { text: '' },
    {
      run,
      press: ({ text }) => ({ actionName: `Creating “${text.trim()}”` }),
      send: ({ text }) =>
        api.createCategory(serverId, text.trim()).finally(() => reloadLists(serverId, 'channels')),
    },
  );
  const categoryEditor = useEditor('category', id => known.categories.find(one => one.id === id));
  const channelEditor = useEditor('channel', id => known.channels.find(one => one.id === id));
  /** ID of the category or channel whose deletion waits for a second press. */
  const [deleting, setDeleting] = useState<string | null>(null);

  /** Resolves to true if the change succeeded. */
  const change = (request: () => Promise<unknown>, save = (send: () => Promise<unknown>) => send()) =>
    run({ actionName: 'Updating the channel list', changed: ALWAYS_RUN }, () =>
      save(() => request().finally(() => reloadLists(serverId, 'channels'))),
    );

  /**
   * Closes the editor, then saves. If saving fails, the editor opens again with the typed texts, unless
   * another one is already open.
   */
  function saveTexts(
    { openId, open, fields, changes, save }: ReturnType<typeof useEditor>,
    send: (id: string, texts: Partial<Texts>) => Promise<unknown>,
  ): void {
    open(null);
    if (openId === null || !fields.name.trim() || Object.keys(changes).length === 0) return;
    const texts = { name: changes.name?.trim(), topic: changes.topic?.trim() };
    void change(
      () => send(openId, texts),
      finish =>
        save(() =>
          finish().catch(failure => {
            // Opens the editor immediately, because texts that aren't on screen when saving ends are deleted.
            flushSync(() => open(now => now ?? openId));
            throw failure;
          }),
        ),
    );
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
    categoryEditor,
    channelEditor,
    deleting,
    setDeleting,

    saveCategory: () =>
      saveTexts(categoryEditor, async (id, { name }) => name && api.renameCategory(serverId, id, name)),
    saveChannel: () => saveTexts(channelEditor, (id, texts) => api.updateChannel(serverId, id, texts)),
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
