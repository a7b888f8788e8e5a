import type { ComponentType } from 'react';
import type { Channel } from '#contract/places/servers.ts';

type VoiceScreen = { readonly channel: Channel };

/**
 * The screens from other folders that fill the workspace's columns. Null: not built yet, and whatever leads there is
 * left out.
 */
export const screens: {
  /** Friends, direct messages and the home hub, in place of a server's columns. */
  readonly Home: ComponentType | null;
  /** In place of the messages, for a voice channel. It joins the channel. */
  readonly Voice: ComponentType<VoiceScreen> | null;
} = { Home: null, Voice: null };
