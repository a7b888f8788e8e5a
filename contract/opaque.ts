/** A value whose form is the server's own business: it is compared, sent back unchanged, and never read. */
export type Opaque = string | number;
