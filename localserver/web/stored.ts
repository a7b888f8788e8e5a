/** An upload, or the preview picture of an uploaded video. */
export type StoredFile = { readonly bytes: Uint8Array; readonly type: string; readonly name?: string };
