import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import type { Screens } from '#core/navigation/screens.ts';
import { HomeView } from '#home/HomeView.tsx';
import { QuickSwitcher } from './switcher/QuickSwitcher.tsx';

/**
 * The view of every screen and dialog. Views that few people open in the first minute are loaded later, as the default
 * export of their file:
 *
 *   settings: lazyComponent(() => import('#settings/SettingsDialog.tsx'), 'soon'),
 */
export const screens: Screens = {
  home: HomeView,

  directChat: lazyComponent(() => import('#chat/DmChat.tsx'), 'next'),

  quickMessage: lazyComponent(() => import('#chat/direct/QuickMessage.tsx'), 'soon'),

  bots: lazyComponent(() => import('#home/bots/BotsPanel.tsx')),

  games: lazyComponent(() => import('#games/GamesPanel.tsx')),

  watch: lazyComponent(() => import('#watch/WatchPanel.tsx')),

  watchLinkCard: lazyComponent(() => import('#watch/card/WatchLinkCard.tsx'), 'soon'),

  voice: lazyComponent(() => import('#voice/channel/VoiceScreen.tsx'), 'soon'),

  voiceDock: lazyComponent(() => import('#voice/dock/TalkDocks.tsx'), 'soon'),

  denRoom: lazyComponent(() => import('#den/screen/DenRoom.tsx')),

  characterEditor: lazyComponent(() => import('#characters/editor/CharacterPanel.tsx')),

  settings: lazyComponent(() => import('#settings/SettingsDialog.tsx'), 'soon'),

  serverSettings: lazyComponent(() => import('#settings/server/ServerSettingsDialog.tsx'), 'soon'),

  events: lazyComponent(() => import('#events/EventsModal.tsx'), 'soon'),

  leaveEvent: lazyComponent(() => import('#events/LeaveEventDialog.tsx')),

  whatsNew: lazyComponent(() => import('#settings/whatsNew/WhatsNew.tsx')),

  // Loaded from the start, because people type as soon as they open it. Until its code had loaded, the keys would go
  // somewhere else.
  quickSwitcher: QuickSwitcher,

  suggestions: lazyComponent(() => import('#ideas/SuggestionsBoard.tsx')),

  suggestionAlerts: lazyComponent(() => import('./dialogs/SuggestionAlertsMenu.tsx'), 'soon'),

  admin: lazyComponent(() => import('#admin/AdminConsole.tsx')),

  report: lazyComponent(() => import('./dialogs/ReportDialog.tsx')),

  forward: lazyComponent(() => import('#chat/forward/ForwardDialog.tsx'), 'soon'),

  thread: lazyComponent(() => import('#chat/tools/ThreadPanel.tsx'), 'soon'),

  remind: lazyComponent(() => import('#chat/tools/RemindDialog.tsx')),

  chatTools: lazyComponent(() => import('#chat/tools/ChatTools.tsx'), 'soon'),

  channelType: lazyComponent(() => import('#chat/channelTable/type/ChannelTypeDialog.tsx')),

  photoViewer: lazyComponent(() => import('#chat/photo/PhotoViewer.tsx')),

  profileCard: lazyComponent(() => import('#parts/profile/card/ProfileCard.tsx'), 'soon'),

  memberMenu: lazyComponent(() => import('./dialogs/MemberMenu.tsx'), 'soon'),

  voiceUserMenu: lazyComponent(() => import('#voice/channel/VoiceUserMenu.tsx')),

  inviteToVoice: lazyComponent(() => import('./dialogs/InviteToVoice.tsx'), 'soon'),

  codeCard: lazyComponent(() => import('./dialogs/CodeCard.tsx'), 'soon'),

  channelMenu: lazyComponent(() => import('./dialogs/ChannelMenu.tsx'), 'soon'),

  serverMenu: lazyComponent(() => import('./dialogs/ServerMenu.tsx'), 'soon'),

  prompt: lazyComponent(() => import('./dialogs/Prompt.tsx'), 'soon'),
};
