import { useEffectEvent, useLayoutEffect, useReducer } from 'react';
import { once } from '#core/async.ts';
import { APP_VERSION } from '#core/platform/appVersion.ts';
import { changedFields } from '#core/records/changedFields.ts';
import { newWriting, type Writing } from '#core/requests/makeOnce.ts';
import { useAuth } from '#core/session/auth.ts';
import { keepForNextPage } from '#core/session/keepForNextPage.ts';
import { parseStored, takeLeft } from '#core/storage.ts';
import { oneOf, record, validOr } from '#rules/checks.ts';

/** What was typed and chosen in a form, and is not saved yet. */
type Edit<Fields> = {
  readonly touched: Partial<Fields>;
  /** The record as it was when each of these was begun. */
  readonly over: Partial<Fields>;
  /** The same for what comes from an earlier opening, until it is touched again. */
  readonly earlier: Partial<Fields>;
  readonly outdated: Partial<Fields>;
  readonly written: Writing;
  /** What the saves under way have taken along. */
  readonly sent: readonly Partial<Fields>[];
};

/** By then, who writes the same in the form means it again. */
const MEANT_AGAIN_MS = 10 * 60_000;

/** Where an edit is while its form is open, while it is saved, and as long as something of it is kept. */
type EditPlace<Fields> = {
  edit: Edit<Fields>;
  /** What the form was drawn over last: an upload that ends late began over an older one. */
  stored: Fields;
  /** How the forms on screen that show it are drawn again. */
  readonly forms: Set<() => void>;
  isGivenUp: boolean;
  /** When it was last open, or being saved. */
  usedAt: number;
  /** How many uploads for it are under way. */
  uploads: number;
  /** What is left of an edit without its form. */
  left(edit: Edit<Fields>): Edit<Fields>;
};

const places = new Map<string, unknown>();

type Left<Fields> = Partial<Edit<Fields> & Pick<EditPlace<Fields>, 'usedAt'>>;

function placeOf<Fields>(key: string, stored: Fields, kept: Left<Fields> = {}): EditPlace<Fields> {
  // Each form has keys of its own, so what is there has its fields.
  const known = places.get(key) as EditPlace<Fields> | undefined;
  if (known) return known;
  const { usedAt = Date.now(), ...left } = kept;
  const nothing = { touched: {}, over: {}, earlier: {}, outdated: {} };
  const place: EditPlace<Fields> = {
    edit: { ...nothing, ...left, written: { ...newWriting(), ...left.written }, sent: [] },
    stored,
    forms: new Set<() => void>(),
    isGivenUp: false,
    usedAt,
    uploads: 0,
    left: edit => edit,
  };
  places.set(key, place);
  return place;
}

const KEY = 'quorvel:forms';

/**
 * What is left of forms outlasts a reload, and phones that drop a page while somebody looks something up elsewhere. Gives
 * what has to be called after each change.
 */
const keepForms = once(() => {
  // Another version may have other fields.
  const owner = `${useAuth.getState().user?.id} ${APP_VERSION}`;
  const keptForms = record({ owner: oneOf(owner), forms: value => Object(value) });
  const kept = validOr(keptForms, parseStored(takeLeft(KEY)), null);
  for (const [key, edit] of Object.entries<object>(kept?.forms ?? {})) placeOf(key, {}, edit);

  const withoutFiles = (_: string, value: unknown) => (value instanceof Blob ? undefined : value);
  const write = () => {
    const all = [...(places as Map<string, EditPlace<object>>)];
    const forms = Object.fromEntries(
      all.map(([key, { edit, left, ...place }]) => {
        const usedAt = place.forms.size > 0 ? Date.now() : place.usedAt;
        return [key, { ...left({ ...edit, sent: [] }), usedAt }];
      }),
    );
    return JSON.stringify({ owner, forms }, withoutFiles);
  };
  return keepForNextPage(KEY, write).onChange;
});

/** What is written in a form, also after it was closed. */
export function writtenInForm<Fields extends object>(key: string): Partial<Fields> {
  const place = places.get(key) as EditPlace<Fields> | undefined;
  return { ...place?.edit.outdated, ...place?.edit.touched };
}

/** Gives up what is left of a closed form. What still comes for it is lost with it. */
export const forgetForm = (key: string): unknown => places.delete(key);

const only = <Fields extends object>(fields: Partial<Fields>, isIn: (field: keyof Fields) => boolean) =>
  Object.fromEntries(
    Object.entries(fields).filter(([field]) => isIn(field as keyof Fields)),
  ) as Partial<Fields>;

/** A field that equals the stored one is untouched, and no word of an earlier opening undoes what others have saved since. */
function follow<Fields extends object>(edit: Edit<Fields>, stored: Fields): Edit<Fields> {
  // What is being saved just now may be stored already, or not yet.
  if (edit.sent.length > 0) return edit;
  const changes = changedFields(edit.touched, stored);
  const since = changedFields(edit.earlier, stored);
  const touched = only(changes, field => !(field in since));
  if (Object.keys(touched).length === Object.keys(edit.touched).length) return edit;
  return { ...edit, touched, outdated: { ...edit.outdated, ...only(changes, field => field in since) } };
}

/** What is left of it without its form. */
const closed = <Fields extends object>(
  edit: Edit<Fields>,
  kept: readonly (keyof Fields)[],
): Edit<Fields> => ({
  ...edit,
  touched: Object.assign(
    {},
    ...edit.sent,
    only(edit.touched, field => kept.includes(field)),
  ),
  earlier: edit.over,
  written: edit.sent.length > 0 ? edit.written : newWriting(),
});

/**
 * A form over a record that others change too. It shows what is stored now, with what was touched here laid over it, and
 * only that is saved: what somebody else decides meanwhile never goes back. `key` tells it from all other forms.
 *
 * Names, switches and choices that were not saved end with their form. `kept` are only words that took time: 'all' of a new
 * thing, and of a stored record its long texts. They count while the record says what they were typed over; after that they
 * are `outdated`, and only quoted. Passwords and codes are never kept.
 */
export function useEdit<Fields extends object>(
  key: string,
  stored: Fields,
  kept: 'all' | readonly (keyof Fields)[] = [],
) {
  const noteChange = keepForms();
  const place = placeOf(key, stored);
  const isNew = kept === 'all';
  const settled = (edit: Edit<Fields>, over: Fields) => (isNew ? edit : follow(edit, over));
  const left = (edit: Edit<Fields>) => (isNew ? edit : closed(edit, kept));
  const shown = settled(place.edit, stored);
  const { touched, outdated, written } = shown;
  const changes = changedFields(touched, stored);
  const fields: Fields = { ...stored, ...touched };
  /** A new thing is kept with all that was suggested for it at first. */
  const begun = isNew ? stored : {};

  /** An upload or a save may end later than the form: it lands in what is left. */
  function update(change: (edit: Edit<Fields>) => Partial<Edit<Fields>>): void {
    const edit = settled(place.edit, place.stored);
    const next = { ...edit, ...change(edit) };
    place.edit = place.forms.size > 0 ? next : left(next);
    place.usedAt = Date.now();
    drawAll();
    noteChange();
  }

  const drawAll = () => {
    for (const draw of place.forms) draw();
  };
  const countUploads = (more: number) => {
    place.uploads += more;
    drawAll();
  };

  const [, draw] = useReducer(() => ({}), {});
  const close = useEffectEvent((of: typeof place) => {
    of.edit = left(of.edit);
  });
  useLayoutEffect(() => {
    const isLongAgo = place.forms.size === 0 && Date.now() - place.usedAt >= MEANT_AGAIN_MS;
    if (isLongAgo && place.edit.sent.length === 0) place.edit = { ...place.edit, written: newWriting() };
    place.forms.add(draw);
    place.isGivenUp = false;
    places.set(key, place);
    return () => {
      place.forms.delete(draw);
      if (place.forms.size > 0) return;
      place.usedAt = Date.now();
      close(place);
      // Late answers for this form must not change the next one.
      if (place.isGivenUp) places.delete(key);
    };
  }, [key, place]);
  const settle = useEffectEvent(() => {
    place.stored = stored;
    place.left = left;
    place.edit = settled(place.edit, stored);
    if (place.edit !== shown) draw();
  });
  useLayoutEffect(() => settle());

  return {
    fields,
    changes,
    /** Words of an earlier opening over what somebody else has changed since. See `quoteOutdated`. */
    outdated,
    letGo: (field: keyof Fields) =>
      update(edit => ({ outdated: only(edit.outdated, other => other !== field) })),
    /** Another one after every edit and every success, and the same one at the next opening. */
    written,
    isDirty: Object.keys(changes).length > 0,
    edit(change: Partial<Fields> | ((fields: Fields) => Partial<Fields>)): void {
      // A choice ended with its form, though its picture has been uploaded only now.
      if (!isNew && !place.forms.has(draw)) return;
      if (place.forms.size > 0) place.isGivenUp = false;
      update(edit => {
        const news = typeof change === 'function' ? change({ ...place.stored, ...edit.touched }) : change;
        return {
          touched: { ...begun, ...edit.touched, ...news },
          over: { ...place.stored, ...only(edit.over, field => field in edit.touched) },
          earlier: only(edit.earlier, field => !(field in news)),
          written: newWriting(),
        };
      });
    },
    /** Of a new thing, also those of an earlier opening: until they have ended, it must not be made without them. */
    isUploading: isNew && place.uploads > 0,
    /** The same while it is being made: what is added now would land in the next one. */
    isBeingMade: isNew && shown.sent.length > 0,
    /** What is uploaded comes into the form by `edit`. */
    async upload<Result>(send: () => Promise<Result>): Promise<Result> {
      countUploads(1);
      return send().finally(() => countUploads(-1));
    },
    reset(): void {
      place.isGivenUp = true;
      update(() => ({ touched: {}, outdated: {}, written: newWriting() }));
    },
    /**
     * `send` finishes once the record stored now has been loaded again. What is edited meanwhile waits for the next time,
     * and so does everything after a failure. A form opened again meanwhile shows what is being saved.
     */
    async save<Result>(send: (changes: Partial<Fields>) => Promise<Result>): Promise<Result> {
      const sent = { ...changes };
      const others = (edit: Edit<Fields>) => edit.sent.filter(one => one !== sent);
      update(edit => ({ sent: [...edit.sent, sent], touched: { ...begun, ...edit.touched } }));
      try {
        const result = await send(changes);
        update(edit => ({
          sent: others(edit),
          touched: changedFields(edit.touched, fields),
          outdated: only(edit.outdated, field => !(field in sent)),
          written: edit.written === written ? newWriting() : edit.written,
        }));
        return result;
      } catch (failure) {
        update(edit => ({ sent: others(edit) }));
        throw failure;
      }
    },
  };
}
