/*
 * Takes a file sent as form data, stores it with storeFile and answers with its address, name,
 * type and size.
 */
import type { UploadResult, uploadEndpoints } from '../../contract/talk/media.ts';
import { type Check, Refusal } from '../checks.ts';
import type { Handlers } from '../handlers.ts';
import type { House } from '../house.ts';
import { storeFile } from '../uploads.ts';

const form: Check<FormData> = value => {
  if (!(value instanceof FormData)) throw new Refusal(400, 'The request is not a form.');
  return value;
};

async function storeUpload(house: House, form: FormData): Promise<UploadResult> {
  const file = form.get('file');
  if (!(file instanceof File)) throw new Refusal(400, 'The form has no file.');
  const { name, size } = file;
  // Type is empty when the sender's platform does not know it. The fallback means plain bytes, and
  // both storeFile and the answer get the same value.
  const type = file.type || 'application/octet-stream';
  const bytes = new Uint8Array(await file.arrayBuffer());
  return { url: storeFile(house, name, { bytes, type }), name, type, size };
}

export const uploadHandlers = {
  upload: ({ house, body }) => storeUpload(house, body(form)),
} satisfies Handlers<typeof uploadEndpoints>;
