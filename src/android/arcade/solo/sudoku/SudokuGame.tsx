/*
 * Runs a game of Sudoku on the screen: it holds the game, the selected cell and the notes mode,
 * and hands them to the grid, the pad and the chips. Input goes through the functions of the
 * rules, which answer the next state to be set and drawn. Once the status is no longer 'playing',
 * a closing text takes the place of the pad and the chips.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useLatest } from '@/core/latest';
import { clock } from '@/core/time/clock';
import { useArcadeCopy } from '../../ui';
import {
  Chip,
  ChipRow,
  Closing,
  type SoloGameProps,
  useDoubleTap,
  usePart,
  useReports,
  useSeconds,
  useWait,
} from '../host';
import { type Flash, Grid } from './Grid';
import { Pad } from './Pad';
import { autoNotes, erase, note, place, startSudoku, takeHint, undo } from './rules';

const FLASH_MS = 550;
/** The chips, which may take two lines below the digits. */
const AROUND_GRID = 208;
/** For a finger; on a still lower page the game scrolls. */
const SMALLEST_GRID = 270;

export function SudokuGame(host: SoloGameProps) {
  const { difficulty, width, height } = host;
  // At 360 by 640, 640 - 208 = 432 is cut to 360; at a height of 420, 212 is raised to 270. The
  // width is applied last, so a page narrower than 270 still sets the limit.
  const gridWidth = Math.min(width, Math.max(SMALLEST_GRID, height - AROUND_GRID));
  const { copy } = useArcadeCopy();
  const [game, setGame] = usePart('game', () => startSudoku(difficulty));
  // Starts on the first empty cell. A board without one gives -1, which becomes cell 0.
  const [selected, setSelected] = usePart('selected', () => Math.max(0, game.board.indexOf(0)));
  const [noting, setNoting] = usePart('noting', () => false);
  const [flash, setFlash] = useState<Flash | null>(null);
  const { status, score, mistakes, maxMistakes, hints } = game;
  // Shown as the clock, and also what place takes for the speed bonus.
  const seconds = useSeconds(status === 'playing');
  const isDoubleTap = useDoubleTap();
  useReports(host, { score, won: status === 'won', lost: status === 'lost' });
  // The delay is null while nothing flashes. Each wrong digit makes a new flash object, so even
  // the same digit in the same cell differs from the one before.
  useWait(() => setFlash(null), flash && FLASH_MS, flash);

  const onDigit = useLatest((digit: number) => {
    // The cell is part of the key, so one digit entered quickly into two cells gives two different
    // keys.
    if (isDoubleTap(`${digit} in ${selected}`)) return;
    const next = noting ? note(game, selected, digit) : place(game, selected, digit, difficulty, seconds);
    // A wrong digit leaves no trace in the board, so the risen count is what tells of it. Notes
    // never raise it.
    if (next.mistakes > mistakes) setFlash({ cell: selected, digit });
    setGame(next);
  });

  function onHint() {
    if (isDoubleTap('hint')) return;
    const { state, cell } = takeHint(game, selected);
    setGame(state);
    // The hint goes to the easiest empty cell when the selected one is filled, so the selection
    // has to follow it.
    setSelected(cell);
  }

  return (
    <View style={styles.game}>
      <ChipRow oneLine apart>
        <Chip
          label={copy('Mistakes {mistakes}/{maxMistakes}', 'الأخطاء {mistakes}/{maxMistakes}', {
            mistakes,
            maxMistakes,
          })}
        />
        <Chip label={clock(seconds)} />
      </ChipRow>
      <Grid game={game} selected={selected} flash={flash} width={gridWidth} onSelect={setSelected} />
      {status === 'playing' && (
        <>
          <Pad board={game.board} onDigit={onDigit} />
          {/* Where one line is too short, the last two go to the next together. */}
          <ChipRow gap={6}>
            <ChipRow gap={6}>
              <Chip label={copy('Notes', 'ملاحظات')} on={noting} onPress={() => setNoting(!noting)} />
              <Chip label={copy('Erase', 'امسح')} onPress={() => setGame((now) => erase(now, selected))} />
              <Chip
                label={copy('Undo', 'تراجع')}
                disabled={game.past.length === 0}
                onPress={() => setGame(undo)}
              />
            </ChipRow>
            <ChipRow gap={6}>
              <Chip label={copy('Auto', 'تلقائي')} onPress={() => setGame(autoNotes)} />
              <Chip
                label={copy('Hint ({hints})', 'تلميح ({hints})', { hints })}
                disabled={hints === 0}
                onPress={onHint}
              />
            </ChipRow>
          </ChipRow>
        </>
      )}
      {status === 'won' && <Closing text={copy('Solved!', 'حلّيتها!')} />}
      {status === 'lost' && <Closing text={copy('Out of mistakes.', 'خلصت محاولاتك.')} />}
    </View>
  );
}

const styles = StyleSheet.create({ game: { gap: 10 } });
