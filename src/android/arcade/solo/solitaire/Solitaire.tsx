/*
 * Puts the solitaire screen together: a row of chips, the table and a closing line, all fed by the
 * one object that usePatience returns. The chips and the ending read the game from it and call its
 * actions, so no game state is kept here.
 */
import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { clock } from '@/core/time/clock';
import { counted } from '@/design/sentence';
import { useArcadeCopy } from '../../ui';
import { Chip, ChipRow, Closing, type SoloGameProps, useReports } from '../host';
import { canAutoFinish, deadlocked } from './rules';
import { Table } from './Table';
import { type Patience, usePatience } from './usePatience';

export function Solitaire(host: SoloGameProps) {
  const { copy } = useArcadeCopy();
  const patience = usePatience(host);
  const { draw, moves, past, won } = patience.game;
  useReports(host, patience.game);

  return (
    <View style={styles.game}>
      <ChipRow gap={5} oneLine>
        <Chip label={copy('Draw {draw}', 'اسحب {draw}', { draw })} onPress={patience.dealOtherDraw} />
        <Chip
          label={copy(
            moves === 1 ? '{moves} move' : '{moves} moves',
            counted(moves, 'حركة وحدة', 'حركتين', '{moves} حركات', '{moves} حركة'),
            { moves },
          )}
        />
        <Chip label={clock(patience.seconds)} />
        <Chip label={copy('Undo', 'تراجع')} disabled={past.length === 0 || won} onPress={patience.undo} />
        <Chip label={copy('Hint', 'تلميح')} disabled={won} onPress={patience.showHint} />
      </ChipRow>
      <Table patience={patience} width={host.width} />
      <Ending {...patience} />
    </View>
  );
}

function Ending({ game, autoFinishing, autoFinish }: Patience) {
  const { copy } = useArcadeCopy();
  // Worked out again only for a new game object, not at each render. As a hook it must also stay
  // above the returns below, so that it runs every time.
  const stuck = useMemo(() => deadlocked(game), [game]);
  // The order matters: a won game shows only the win, and the offer to finish goes before the
  // notice that no move is left.
  if (game.won) return <Closing size={20} text={copy('You win!', 'فزت!')} />;
  if (canAutoFinish(game))
    return (
      <ChipRow>
        <Chip on label={copy('Auto finish', 'خلّصها')} disabled={autoFinishing} onPress={autoFinish} />
      </ChipRow>
    );
  return (
    stuck && (
      <Closing
        size={13}
        text={copy('No moves. Undo, or deal again.', 'ما بقت حركة. تراجع أو وزّع من جديد.')}
      />
    )
  );
}

const styles = StyleSheet.create({ game: { gap: 12 } });
