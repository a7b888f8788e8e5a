/** An opaque value from the server. Compare it or send it back unchanged, but never interpret it. */
export type Opaque = string | number;
