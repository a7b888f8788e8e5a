import { useSocial } from '#core/messages/social.ts';
import { type HomeSection, useNavigation } from '#core/navigation/navigation.ts';

/** What the home view shows while no conversation is open, as its own bar names it. */
export const SECTION_TITLES: Readonly<Record<HomeSection, string>> = {
  hub: 'Home',
  friends: 'Friends',
  bots: 'Bots',
  games: 'Games',
  watch: 'Watch',
};

/** Leaves the open conversation for one of the sections. */
export function openSection(section: HomeSection): void {
  useNavigation.setState({ section, mobileDetail: true });
  void useSocial.getState().selectConvo(null);
}
