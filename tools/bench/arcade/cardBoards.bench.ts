/*
 * Times how long a tap on one's own move takes to be drawn at four arcade tables, on a slowed CPU.
 * One browser page visits them in turn, and at each one tapFigure is given a callback that clears
 * chores until a move is on offer. The rows keep the order of TABLES.
 */
import { inBrowser } from '../inBrowser';
import { enabled, sitDown, tapFigure } from './atTable';

const CARD = '(10|[2-9JQKA]) [SHDC]';
/** Of a card in a fan. */
const CORNER = { x: 8, y: 12 };

/** What is timed, and what must be got out of the way before it. */
const TABLES = [
  { game: 'Baloot', address: 'baloot', move: CARD, chores: 'Sun|Take it · Sun|Pass|Next hand' },
  { game: 'Whist', address: 'whist', move: CARD, chores: 'Next hand' },
  {
    game: 'ZembOne',
    address: 'zemb_one?players=4',
    move: '(red|blue|green|amber) \\w+|Draw, .*|Pass turn',
    chores: 'Play again',
  },
  {
    game: 'Dominoes',
    address: 'dominoes?rules=all_fives',
    move: 'Play on the .*|\\d \\d',
    chores: 'Draw|Pass|Next round',
  },
];

export default () =>
  inBrowser('layla_n', async (page) => {
    await page.addInitScript('globalThis.zembRehearsal = { seed: 1, botsPause: true }');
    const offered = (names: string) => enabled(page, new RegExp(`^(${names})$`)).first();
    const rows = [];
    for (const { game, address, move, chores } of TABLES) {
      await sitDown(page, address);
      const figure = await tapFigure(
        page,
        async () => {
          for (;;) {
            // Waits for either kind, since a chore may be all that is on offer. A visible move
            // wins; otherwise one chore is pressed and the wait starts over.
            await offered(`${move}|${chores}`).waitFor();
            if (await offered(move).isVisible()) return offered(move);
            await offered(chores).press('Enter');
          }
        },
        CORNER,
      );
      rows.push({
        what: `${game}: from a tap to the own move drawn, CPU slowed 4×, median`,
        figure,
        aim: '100 ms',
      });
    }
    return rows;
  });
