import { useGameDetails } from '#core/games/gameDetails.ts';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { ContainedDialog } from '#ui/layers/ContainedDialog.tsx';

const GameDetailsSheet = lazyComponent(() => import('./GameDetailsSheet.tsx'));

/** Shows the details of a game that was opened anywhere in the app. The key resets the sheet for each game. */
export function GameDetailsModal() {
  const { game, close } = useGameDetails();
  return (
    game !== null && (
      <ContainedDialog key={game} onClose={close}>
        <GameDetailsSheet game={game} onClose={close} />
      </ContainedDialog>
    )
  );
}
