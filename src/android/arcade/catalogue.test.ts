/*
 * Pins how the lists of games follow the server's flags, that the name and summary tables hold
 * exactly the listed ids, and how a social result becomes a team with its seats.
 */
import { describe, expect, it } from 'vitest';
import * as catalogue from './catalogue';

describe('game catalogue', () => {
  it('lists games by the server’s switches', () => {
    const { soloGamesFor, tableGamesFor, gameOn } = catalogue;
    expect(tableGamesFor(undefined)).toEqual(catalogue.ARCADE_GAMES.filter((id) => id !== 'wizards_chess'));
    expect(soloGamesFor(undefined)).toEqual(catalogue.SOLO_GAMES.filter((id) => id !== 'jump_run'));
    expect(soloGamesFor({ game_jump_run: true })).toContain('jump_run');
    // A game that has to be switched on needs the boolean true; the string 'true' leaves it off.
    expect(soloGamesFor({ game_jump_run: 'true' })).not.toContain('jump_run');
    expect(tableGamesFor({ game_chess: false, game_wizards_chess: true })).not.toContain('chess');
    // Its flag is true here, so gameOn lets it through: it is isOffered that keeps it out.
    expect(tableGamesFor({ game_chess: false, game_wizards_chess: true })).not.toContain('wizards_chess');
    expect([gameOn('chess', { game_chess: null }), gameOn('chess', { game_chess: '0' })]).toEqual([
      true,
      true,
    ]);
  });

  it('names and describes every game', () => {
    const ids = [...catalogue.ARCADE_GAMES, ...catalogue.SOLO_GAMES].sort();
    expect(Object.keys(catalogue.GAME_NAMES).sort()).toEqual(ids);
    expect(Object.keys(catalogue.GAME_SUMMARIES).sort()).toEqual(ids);
  });

  it('tells who won a social game', () => {
    const { socialWin } = catalogue;
    // Any role but mafia counts as town, so the doctor wins with it; seat 2 has no role and joins
    // neither side.
    const players = [{ seatIndex: 0, role: 'mafia' }, { seatIndex: 1, role: 'doctor' }, { seatIndex: 2 }];
    const grimoire = [
      { seatIndex: 4, team: 'evil' },
      { seatIndex: 5, team: 'good' },
    ];
    expect(socialWin({ game: 'mafia', state: { winnerTeam: 'town', players } })).toEqual({
      team: 'town',
      seats: [1],
    });
    expect(socialWin({ game: 'watertower', state: { winnerTeam: 'evil', grimoire } })?.seats).toEqual([4]);
    expect(socialWin({ game: 'mafia', state: { winnerTeam: null, players } })).toBeNull();
    expect(socialWin({ game: 'chess', state: { winnerTeam: 'town', players } })).toBeNull();
  });
});
