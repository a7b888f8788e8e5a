/*
 * Joins the handlers of the den's areas into one object, whose type makes the type check fail if
 * an endpoint has no handler.
 */
import type { denEndpoints } from '#contract/places/dens.ts';
import type { Handlers } from '../web/handlers.ts';
import { guestbookHandlers } from './guestbook.ts';
import { layoutHandlers } from './layout.ts';
import { photoHandlers } from './photos.ts';
import { pictureHandlers } from './pictures.ts';
import { trackHandlers } from './tracks.ts';
import { visitHandlers } from './visits.ts';

export const denHandlers: Handlers<typeof denEndpoints> = {
  ...layoutHandlers,
  ...pictureHandlers,
  ...photoHandlers,
  ...guestbookHandlers,
  ...trackHandlers,
  ...visitHandlers,
};
