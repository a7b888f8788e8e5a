/** An upload, or a picture made from one. */
export type StoredFile = { readonly bytes: Uint8Array; readonly type: string; readonly name?: string };
