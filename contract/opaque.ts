/** A value whose form only matters to the server. Compare it or send it back unchanged, but never interpret it. */
export type Opaque = string | number;
