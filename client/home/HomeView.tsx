import { useEffect, useState } from 'react';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import type { SlotProps } from '#core/navigation/screens.ts';
import { NO_ACTIVITY_PANEL, useMediaQuery } from '#core/page/widths.ts';
import { useSettings } from '#core/settings/settings.ts';
import { ContainedColumn } from '#ui/notices/ContainedColumn.tsx';
import { createListPosition } from '#ui/rows/LongList.tsx';
import { resetFilterOnVisit } from './friends/friendsPage.ts';
import { HomeMain } from './HomeMain.tsx';
import { HomeSidebar } from './sidebar/HomeSidebar.tsx';

const FriendsActivityPanel = lazyComponent(() => import('./friends/FriendsActivityPanel.tsx'));

/**
 * Everything outside the servers: friends, direct conversations and activity. On phones, only one
 * column is visible at a time.
 */
export function HomeView({ userPanel }: SlotProps['home']) {
  const isPhone = useMediaQuery();
  const isNarrow = useMediaQuery(NO_ACTIVITY_PANEL);
  const isDetail = useNavigation(state => state.mobileDetail);
  // On phones, the list keeps its scroll position while a conversation is open.
  const [place] = useState(createListPosition);
  const showsActivity = useSettings(state => state.showActivity) && !isNarrow;
  useEffect(resetFilterOnVisit, []);
  // Keep each column at its position in this list. If it moved, React would mount it again when the device is rotated, and
  // close whatever is open in it.
  return (
    <>
      {!(isPhone && isDetail) && <HomeSidebar userPanel={userPanel} place={place} />}
      {(!isPhone || isDetail) && <HomeMain />}
      {showsActivity && (
        <ContainedColumn className="sheet sidecolumn">
          <FriendsActivityPanel />
        </ContainedColumn>
      )}
    </>
  );
}
