import { useGameDetails } from '#core/games/gameDetails.ts';
import { lazyComponent } from '#core/lazyComponent.ts';
import { ContainedDialog } from '#ui/layers/ContainedDialog.tsx';

const GameDetailsSheet = lazyComponent(() => import('./GameDetailsSheet.tsx'));

/** Whatever game somebody has pressed, anywhere. Another one gets a sheet of its own. */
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
