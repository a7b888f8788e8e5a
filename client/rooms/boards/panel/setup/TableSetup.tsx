/*
 * Shows the last result and a form for the next game. The choices live in TableSetup's state and
 * leave it only when the button calls onSetup with all three at once. Both radio groups use the
 * same generic component, which holds no state and reports a choice to its parent.
 */
import { type ReactNode, useId, useState } from 'react';
import type { TableSpeed } from '#contract/loungeHub.ts';
import type { GameId, PlayerIndex } from '#contract/places/tableGames.ts';
import { GAME_ORDER, gameTitle, MOVE_SECONDS } from '#rules/tablegames/gameEngines.ts';
import type { TableReplica } from '#rules/tablegames/tableReplica.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Switch } from '#ui/controls/Switch.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import type { PlayerInfo } from '../../table/players.ts';
import { PlayerChip } from '../PlayerChip.tsx';
import { getWinner, tableResultTitle } from '../tableResultTitle.ts';
import styles from './setup.module.css';
import { TableGameIcon } from './TableGameIcon.tsx';

/**
 * Pairs of id and label, in the order in which they are shown. The seconds for each speed come
 * from MOVE_SECONDS.
 */
const SPEEDS: readonly (readonly [TableSpeed, string])[] = [
  ['fast', 'Fast'],
  ['normal', 'Normal'],
  ['slow', 'Slow'],
];

export type TableChoice = { readonly game: GameId; readonly speed: TableSpeed; readonly ranked: boolean };

type TableSetupProps = {
  readonly replica: TableReplica;
  readonly players: readonly PlayerInfo[];
  onSetup(choice: TableChoice): void;
};

/** Shows how the last game ended, and lets the user choose the next one. */
export function TableSetup({ replica, players, onSetup }: TableSetupProps) {
  // The replica gives only the starting values: later changes to it don't overwrite what the user
  // has picked. The last game is selected again, or chess if there was none, which makes a rematch
  // one click.
  const [game, setGame] = useState<GameId>(replica.table.game ?? 'chess');
  // Starts at normal even if the last game had another speed, unlike the game and the ranked
  // switch.
  const [speed, setSpeed] = useState<TableSpeed>('normal');
  const [ranked, setRanked] = useState(replica.table.ranked);
  return (
    <>
      <div className={styles.choices}>
        <LastResult replica={replica} players={players} />
        <Radios label="Game" className={styles.games} value={game} onChange={setGame} choices={GAME_ORDER}>
          {one => (
            <>
              <TableGameIcon game={one} />
              {gameTitle(one)}
            </>
          )}
        </Radios>
        <Radios
          label={
            <>
              Move time <b>{MOVE_SECONDS[speed]}</b> s per turn
            </>
          }
          className={styles.speeds}
          value={speed}
          onChange={setSpeed}
          choices={SPEEDS.map(([one]) => one)}
        >
          {one => SPEEDS.find(([id]) => id === one)?.[1]}
        </Radios>
      </div>
      <div className={styles.ranked}>
        <span>
          <b>Ranked</b>
          <small>The result changes your league and leaderboard place.</small>
        </span>
        <Switch label="Ranked" on={ranked} onChange={setRanked} />
      </div>
      <Button kind="primary" block onClick={() => onSetup({ game, speed, ranked })}>
        Set up table
      </Button>
    </>
  );
}

/**
 * Combines two views of one result: the player named in the title, who may be the one who left,
 * and the player who won.
 */
function LastResult({ replica, players }: Pick<TableSetupProps, 'replica' | 'players'>) {
  const { result } = replica;
  const getName = (player: PlayerIndex) => players[player]?.name ?? 'Player';
  const last = tableResultTitle(result, getName);
  // Stays undefined after a draw, after a table was closed, or without a result. A game icon then
  // takes the place of the player's chip.
  const player = last?.player === undefined ? undefined : players[last.player];
  // The two can differ: if player 0 of two leaves, the title names player 0 while the winner is 1
  // - 0 = 1, so an extra line says that player 1 won. After a normal win both are the same and the
  // line is left out.
  const winner = result ? getWinner(result, players.length) : undefined;
  const isWinner = last?.player === winner;
  return (
    <div className={joinClasses(styles.outcome, isWinner && styles.won)}>
      {player ? (
        <PlayerChip player={player} size={44} />
      ) : (
        <span className={styles.felt}>
          <TableGameIcon game={replica.table.game ?? 'backgammon'} />
        </span>
      )}
      <div>
        <b className="heading">{last?.title ?? 'The table is free'}</b>
        <p>{last?.detail ?? 'Pick a game and set up the table'}</p>
        {winner !== undefined && !isWinner && <p>{getName(winner)} won</p>}
      </div>
    </div>
  );
}

/**
 * NoInfer lets `value` and `choices` alone fix the type, so the callbacks are checked against it
 * and don't widen it.
 */
type RadiosProps<Value extends string> = {
  readonly label: ReactNode;
  readonly className: string | undefined;
  readonly value: Value;
  onChange(value: NoInfer<Value>): void;
  readonly choices: readonly Value[];
  readonly children: (value: NoInfer<Value>) => ReactNode;
};

function Radios<Value extends string>(props: RadiosProps<Value>) {
  const { label, className, value, onChange, choices, children } = props;
  // Radio inputs with the same name form one group in the browser. A generated name keeps the game
  // and the speed from clearing each other.
  const name = useId();
  return (
    <fieldset className={styles.choice}>
      <legend>{label}</legend>
      <div className={className}>
        {choices.map(choice => (
          <label key={choice}>
            <input type="radio" name={name} checked={choice === value} onChange={() => onChange(choice)} />
            {children(choice)}
          </label>
        ))}
      </div>
    </fieldset>
  );
}
