/*
 * Saves changes to existing records by clicking through their edit forms in a test page.
 * `createForms` describes how to open and save each form. When a form opens, it takes its record
 * either from lists that the page has already loaded or with a new request. `openDeskForms` runs
 * the saves through one queue, because they share one document in which buttons and errors are
 * looked up. A save renders the form, lets the caller change fields, clicks through to the end and
 * turns a shown error into a rejection.
 */
import type { ReactNode } from 'react';
import { vi } from 'vitest';
import type { Opaque } from '#contract/opaque.ts';
import { createQueue } from '#core/async.ts';
import { click, render, unmount } from '#core/testing/screen.ts';

/** A form for a record that other devices also change. */
type DeskForm = {
  /**
   * Runs anew for each save, so a second save starts from the record as the page knows it then. It
   * rejects if the record is missing.
   */
  open(): Promise<ReactNode>;
  /** Buttons to click, in this order, before the fields appear. */
  readonly buttonsBefore?: readonly string[];
  /** Buttons to click, in this order, to save the form. */
  readonly saveButtons: readonly string[];
};

/**
 * The event, the role and the idea must already be in the page's lists. The collection and the
 * channel's table are requested on opening, and each needs at least one entry.
 */
type Records = {
  readonly serverId: string;
  readonly eventId: string;
  readonly roleId: string;
  readonly ideaId: string;
  readonly collectionId: Opaque;
  readonly channelId: string;
};

/**
 * Fails with a clear message here, so that a record the page lacks doesn't show up later as a
 * button that can't be found.
 */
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
        return <EventWizard {...common} existing={event} />;
      },
      buttonsBefore: ['Next'],
      saveButtons: ['Next', 'Save Event'],
    },
    role: {
      async open() {
        const { roles } = requireValue(useServerLists.getState().byServer[serverId]);
        const role = requireValue(roles?.find(({ id }) => id === roleId));
        const common = { serverId, members: [], onBack: nothing };
        return <RoleEditor {...common} role={role} />;
      },
      saveButtons: ['Save Changes'],
    },
    idea: {
      async open() {
        const idea = requireValue(ideas.now()?.items.find(({ id }) => id === ideaId));
        return <RoadmapForm item={idea} />;
      },
      saveButtons: ['Save'],
    },
    progress: {
      async open() {
        // The first entry is the one that is edited, so a test that needs a certain entry must put
        // it first.
        const entry = requireValue((await watchApi.list(collectionId)).entries[0]);
        const common = { collectionId, onSaved: nothing, onClose: nothing };
        return <WatchProgressTracker {...common} entry={entry} />;
      },
      saveButtons: ['Save progress'],
    },
    entry: {
      async open() {
        const table = await api.channelTable(channelId);
        const row = requireValue(table.rows[0]);
        const common = { channelId, onSaved: async () => undefined, onClose: nothing };
        return <TableEntryEditor {...common} table={table} row={row} />;
      },
      saveButtons: ['Save entry'],
    },
  } satisfies Readonly<Record<string, DeskForm>>;
}

/**
 * The names come from the object above, where `satisfies` checks the entries without widening
 * their keys. A new entry there can be passed to `save` with no change here.
 */
type FormName = keyof Awaited<ReturnType<typeof createForms>>;

/** Returns a function that saves changes with these forms. It opens one form at a time, as a person would. */
export async function openDeskForms(records: Records) {
  const forms: Readonly<Record<FormName, DeskForm>> = await createForms(records);
  const enqueue = createQueue();
  return {
    /** Opens a form, calls `change` and saves. Rejects with the form's error message. */
    save: (name: FormName, change: () => Promise<void>) =>
      enqueue(async () => {
        const form = forms[name];
        // The element is created once, and the function below returns that same element each time.
        // The form therefore keeps the record it was opened with, even if the page receives a
        // newer version before the save.
        const view = await form.open();
        render(() => view);
        try {
          // For an event the clicks are "Next", then the caller's change, then "Next" and "Save
          // Event". Each click is awaited, because it can bring up the next button.
          for (const button of form.buttonsBefore ?? []) await click(button);
          await change();
          for (const button of form.saveButtons) await click(button);
          // `waitFor` repeats this while it throws, for up to 20 seconds. An error must not be
          // looked for earlier, since a form that is still saving may not show it yet.
          await vi.waitFor(() => {
            if (document.querySelector('[aria-busy="true"]')) throw new Error('The form is still saving.');
          }, 20_000);
          // No alert, or an alert without text, counts as saved.
          const failure = document.querySelector('[role="alert"]')?.textContent;
          if (failure) throw new Error(failure);
        } finally {
          // Runs after a failure too, so the next form in the queue doesn't find buttons or an
          // alert left by this one.
          unmount();
        }
      }),
  };
}
