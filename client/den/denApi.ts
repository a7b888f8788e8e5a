/*
 * Joins the den endpoints and the rooms' `memories` endpoint in one API.
 */
import { denEndpoints } from '#contract/places/dens.ts';
import { roomEndpoints } from '#contract/places/rooms.ts';
import { makeApi } from '#core/requests/makeApi.ts';

export const denApi = makeApi({ ...denEndpoints, memories: roomEndpoints.memories });
