import { useGameDetails } from '#core/games/gameDetails.ts';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { ContainedDialog } from '#ui/layers/ContainedDialog.tsx';

const GameDetailsSheet = lazyComponent(() => import('./GameDetailsSheet.tsx'));

/** Shows the details of a game, from wherever in the app it was opened. Each game gets a new sheet. */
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
