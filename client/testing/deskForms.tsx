import type { ReactNode } from 'react';
import { vi } from 'vitest';
import type { Opaque } from '#contract/opaque.ts';
import { createQueue } from '#core/async.ts';
import { choose, click, fill, render, unmount } from '#core/testing/screen.ts';

/** A form for a record that other devices also change. */
type DeskForm = {
  /** Returns the form, and the text of `draftField` in this page's copy of the record. */
  open(): Promise<{ readonly view: ReactNode; readonly text: string }>;
  /** Buttons to click, in this order, before `draftField` appears. */
  readonly buttonsBefore?: readonly string[];
  /** Label of the field whose draft is kept after the form closes. */
  readonly draftField?: string;
  /** Starts a change that is discarded when the form closes. */
  startChange(): Promise<void>;
  /** Buttons to click, in this order, to save the form. */
  readonly saveButtons: readonly string[];
};

type Records = {
  readonly serverId: string;
  readonly eventId: string;
  readonly roleId: string;
  readonly ideaId: string;
  readonly collectionId: Opaque;
  readonly channelId: string;
};

function requireValue<Item>(item: Item | undefined): Item {
  if (item === undefined) throw new Error('The page has not loaded this record yet.');
  return item;
}

const nothing = () => undefined;

/** Each form shows the version of its record that the page has when the form opens. */
async function createForms({ serverId, eventId, roleId, ideaId, collectionId, channelId }: Records) {
  const { events } = await import('#core/servers/events.ts');
  const { useServerLists } = await import('#core/servers/serverLists.ts');
  const { ideas } = await import('#core/suggestions/suggestions.ts');
  const { api } = await import('#core/requests/api.ts');
  const { watchApi } = await import('#watch/watchApi.ts');
  const { EventWizard } = await import('#events/wizard/EventWizard.tsx');
  const { RoleEditor } = await import('#settings/server/roles/RoleEditor.tsx');
  const { RoadmapForm } = await import('#ideas/RoadmapForm.tsx');
  const { WatchProgressTracker } = await import('#watch/tracker/WatchProgressTracker.tsx');
  const { TableEntryEditor } = await import('#chat/channelTable/TableEntryEditor.tsx');
  return {
    event: {
      async open() {
        const event = requireValue(events.now()?.find(({ id }) => id === eventId));
        const common = { serverId, voiceChannels: [], onCancel: nothing, onCreated: nothing };
        return { view: <EventWizard {...common} existing={event} />, text: event.description ?? '' };
      },
      buttonsBefore: ['Next'],
      draftField: 'Description',
      startChange: () => fill('Event Topic', 'left'),
      saveButtons: ['Next', 'Save Event'],
    },
    role: {
      async open() {
        const { roles } = requireValue(useServerLists.getState().byServer[serverId]);
        const role = requireValue(roles?.find(({ id }) => id === roleId));
        const common = { serverId, members: [], onBack: nothing };
        return { view: <RoleEditor {...common} role={role} />, text: '' };
      },
      async startChange() {
        await fill('Role name', 'left');
        await click('Permissions');
        await click('Kick Members');
      },
      saveButtons: ['Save Changes'],
    },
    idea: {
      async open() {
        const idea = requireValue(ideas.now()?.items.find(({ id }) => id === ideaId));
        return { view: <RoadmapForm item={idea} />, text: idea.statusNote ?? '' };
      },
      draftField: 'Status note',
      startChange: () => choose('Status', 'Declined'),
      saveButtons: ['Save'],
    },
    progress: {
      async open() {
        const entry = requireValue((await watchApi.list(collectionId)).entries[0]);
        const common = { collectionId, onSaved: nothing, onClose: nothing };
        return { view: <WatchProgressTracker {...common} entry={entry} />, text: entry.notes };
      },
      draftField: 'Private notes',
      startChange: () => choose('Personal rating', 'Not rated'),
      saveButtons: ['Save progress'],
    },
    entry: {
      async open() {
        const table = await api.channelTable(channelId);
        const row = requireValue(table.rows[0]);
        const common = { channelId, onSaved: async () => undefined, onClose: nothing };
        const text = row.cells[requireValue(table.columns[0]).id] ?? '';
        return { view: <TableEntryEditor {...common} table={table} row={row} />, text };
      },
      draftField: 'Dish',
      startChange: () => fill('Portions', '0'),
      saveButtons: ['Save entry'],
    },
  } satisfies Readonly<Record<string, DeskForm>>;
}

export type FormName = keyof Awaited<ReturnType<typeof createForms>>;

/** Returns functions that fill in the forms. They open one form at a time, as a person would. */
export async function openDeskForms(records: Records) {
  const forms: Readonly<Record<FormName, DeskForm>> = await createForms(records);
  const enqueue = createQueue();

  const visit = (name: FormName, work: (form: DeskForm, text: string) => Promise<void>) =>
    enqueue(async () => {
      const form = forms[name];
      const { view, text } = await form.open();
      render(() => view);
      try {
        for (const button of form.buttonsBefore ?? []) await click(button);
        await work(form, text);
      } finally {
        unmount();
      }
    });
  return {
    /**
     * Makes a change, types a draft and closes the form without saving. `onTyped` receives the text
     * that the field had before.
     */
    leave: (name: FormName, draft: string, onTyped: (over: string) => void) =>
      visit(name, async (form, text) => {
        await form.startChange();
        if (form.draftField) await fill(form.draftField, draft);
        onTyped(text);
      }),
    /**
     * Opens a form, calls `change` and saves. `onOpened` receives the text of `draftField` in this page's copy of the
     * record. Rejects with the form's error message.
     */
    save: (name: FormName, change: () => Promise<void>, onOpened: (text: string) => Promise<void>) =>
      visit(name, async (form, text) => {
        await onOpened(text);
        await change();
        for (const button of form.saveButtons) await click(button);
        await vi.waitFor(() => {
          if (document.querySelector('[aria-busy="true"]')) throw new Error('The form is still saving.');
        }, 20_000);
        const failure = document.querySelector('[role="alert"]')?.textContent;
        if (failure) throw new Error(failure);
      }),
  };
}
