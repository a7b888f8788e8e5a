/*
 * Draws the three columns and ties everything live to their lifetime: the mount effect starts the
 * live layer and the two followers, and its cleanup ends them.
 */
import { useEffect } from 'react';
import { useKeybinds } from '../../core/preferences/keybindActions.ts';
import { MainColumn } from './main/MainColumn.tsx';
import { Rail } from './rail/Rail.tsx';
import { Sidebar } from './sidebar/Sidebar.tsx';
import { startLiveLayer } from './startLiveLayer.ts';
import { followServer } from './state/followServer.ts';
import { followTextChannels } from './state/liveChannels.ts';
import { useNavigation } from './state/navigation.ts';
import styles from './workspace.module.css';

/** The signed-in side of the client. */
export function Workspace() {
  useKeybinds();
  useEffect(() => {
    const stops = [startLiveLayer(), followServer(), followTextChannels()];
    return () => {
      for (const stop of stops) stop();
      // The reset comes after the stops, so the followers no longer react when the navigation
      // state is cleared.
      useNavigation.getState().reset();
    };
  }, []);
  return (
    <div className={`workspace ${styles.columns}`}>
      <Rail />
      <Sidebar />
      <MainColumn />
    </div>
  );
}
