/*
 * Names the Home sections and switches between them. Switching touches two stores, because an open
 * conversation is kept apart from the chosen section.
 */
import { useSocial } from '#core/messages/social.ts';
import { type HomeSection, useNavigation } from '#core/navigation/navigation.ts';

export const SECTION_TITLES: Readonly<Record<HomeSection, string>> = {
  hub: 'Home',
  friends: 'Friends',
  bots: 'Bots',
  games: 'Games',
  watch: 'Watch',
};

/** Closes the open conversation and opens a section. */
export function openSection(section: HomeSection): void {
  useNavigation.setState({ section, mobileDetail: true });
  void useSocial.getState().selectConvo(null);
}
