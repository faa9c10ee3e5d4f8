/*
 * Lays out a Mafia table for one viewer: the phase and its clock, the viewer's secret role, the
 * roster, the buttons of the phase and the log. A tap in the roster only sets `target` on this
 * phone; `Moves` turns it into an action and sends it through `play`. What the viewer has already
 * sent comes back in the table's state and is shown from there. At night the roster's marks depend
 * on whether the role card is open, so the card's state is shared by the role, the roster and the
 * night move.
 */
import { StyleSheet } from 'react-native';
import { useSession } from '@/core/session';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { EveryTapCounts } from '@/platform/touch/secondTap';
import { Tap } from '@/platform/touch/tap';
import type { Seat } from '../../seats';
import { InSight } from '../../table/InSight';
import { type ArcadeRoom, type BoardProps, eventLine, seatName } from '../../table/room';
import { Card, Slanted, useArcadeCopy } from '../../ui';
import type { MafiaInvestigation, MafiaPhase, MafiaRole } from '../mafia';
import type { MafiaView } from '../mafiaView';
import { phaseTitle } from '../phases';
import {
  History,
  Line,
  NightMove,
  Phase,
  RoleName,
  Secret,
  type SecretProps,
  type Sky,
  TimeLeft,
  Town,
  useRoleCard,
} from './cards';
import { MAFIA_ROLES, mafiaRoster, mafiaTurnOf } from './mafiaTurn';
import { Roster } from './Roster';
import { BAD, CHOOSE_A_PLAYER, GOOD, listOf } from './town';
import { usePhasePick } from './usePhasePick';
import { tagOf, useReads } from './useReads';

/**
 * Typed as a full `Record`, so a new phase does not compile until it has a sky.
 */
const SKY: Record<MafiaPhase, Sky> = {
  lobby: 'rest',
  night: 'night',
  day: 'day',
  vote: 'vote',
  finished: 'rest',
};

export function MafiaBoard(props: BoardProps<MafiaView>) {
  const { table, width, onPlayer } = props;
  const { state, mySeat } = table;
  const { copy, pick, plain } = useArcadeCopy();
  const { token } = useZuiTheme();
  // The key differs for every phase and round, such as `night-2` and `vote-2`, which sets a tap
  // made in one apart from the next.
  const [target, setTarget] = usePhasePick<Seat | null>(`${state.phase}-${state.round}`, null);
  const [reads, nextRead] = useReads(table.id, useSession().userId);
  const { shown: cardOpen, turn } = useRoleCard(state.phase, state.round);
  const card = { shown: cardOpen, turn };
  const playing = table.status === 'playing';
  // While the card is closed at night, the roster marks no choice and offers no seat. Its
  // highlights would otherwise show anyone who glances at the screen whom this player chose or may
  // act on.
  const veiled = state.phase === 'night' && !cardOpen;
  // A fresh tap goes before a choice already sent. `??` matters because seat 0 is a real seat:
  // `||` would skip it. A negative day vote, which stands for a skipped one, matches no seat and
  // so marks nobody.
  const picked = veiled ? null : (target ?? state.myNightTarget ?? state.myDayVote);
  const headline = state.headlineTold ? pick(state.headlineTold) : state.headline;

  // Onlookers get no tags, and nobody tags themselves. The label and colour come from this
  // viewer's own `reads`, and a tap moves that seat on to its next tag without going through
  // `play`.
  function tag(seat: Seat) {
    if (mySeat === null || seat === mySeat) return null;
    const { label, color } = tagOf(reads[seat]);
    const name = seatName(table, seat);
    return (
      // Each tap renames it, and the last tag is three quick ones away.
      <EveryTapCounts value>
        <Tap
          role="button"
          label={plain('Private tag for {name}: {label}', 'علامتك الخاصة على {name}: {label}', {
            name,
            label,
          })}
          margin={4}
          onPress={() => nextRead(seat)}
          style={[styles.tag, { borderColor: color ?? token('border') }]}
        >
          <Text size={11} weight="bold" style={{ color: color ?? token('fg2') }}>
            {pick(label)}
          </Text>
        </Tap>
      </EveryTapCounts>
    );
  }

  // The line for an eliminated player also needs `playing`, so it goes once the match is over.
  // `Moves` is placed in every phase and draws nothing outside night, day and vote.
  return (
    <Town width={width} cardOpen={cardOpen}>
      <Phase
        title={phaseTitle(state, pick)}
        sky={SKY[state.phase]}
        headline={headline}
        deadline={playing ? state.phaseDeadlineAt : null}
      />
      {state.winnerTeam === 'town' && (
        <Line size={18} color={GOOD} text={copy('The town wins.', 'فازت المدينة.')} />
      )}
      {state.winnerTeam === 'mafia' && (
        <Line size={18} color={BAD} text={copy('The Mafia win.', 'فازت المافيا.')} />
      )}
      {state.myRole && <Role table={table} role={state.myRole} {...card} />}
      {state.myRole && !state.myAlive && playing && (
        <Line text={copy('You were eliminated. Watch it play out.', 'طلعت من اللعبة. تابع بس.')} />
      )}
      <Roster
        table={table}
        entries={mafiaRoster(table, pick)}
        pickable={veiled ? [] : mafiaTurnOf(table).pickable}
        picked={picked === null ? [] : [picked]}
        onPick={setTarget}
        onPlayer={onPlayer}
        footer={tag}
      />
      <Moves {...props} target={target} card={card} />
      {state.phase === 'lobby' && (
        <Card>
          <Line text={headline} />
        </Card>
      )}
      <History
        title={copy('What happened', 'اللي صار')}
        lines={state.events.map((event) => pick(eventLine(event)))}
      />
    </Town>
  );
}

interface RoleProps extends SecretProps {
  table: ArcadeRoom<MafiaView>;
  role: MafiaRole;
}

/**
 * Partners are worked out for the mafia role alone, without the viewer's own seat: with
 * `mafiaSeats` of [1, 4], the player in seat 1 reads the name of seat 4. A lone member gets no
 * such line. The remaining props go to `Secret` untouched.
 */
function Role({ table, role, ...card }: RoleProps) {
  const { copy, pick } = useArcadeCopy();
  const { mafiaSeats, investigations } = table.state;
  const partners = role === 'mafia' ? mafiaSeats.filter((seat) => seat !== table.mySeat) : [];
  const names = listOf(partners.map((seat) => seatName(table, seat)));
  return (
    <Secret {...card}>
      <RoleName name={pick(MAFIA_ROLES[role].name)} duty={pick(MAFIA_ROLES[role].duty)} />
      {partners.length > 0 && <Line text={copy('With you: {names}', 'معك: {names}', { names })} />}
      <Findings table={table} of={investigations} />
    </Secret>
  );
}

/**
 * The key joins round and seat, so a player looked into on two nights gets two separate lines. An
 * empty list draws nothing.
 */
function Findings({ table, of }: { table: ArcadeRoom<MafiaView>; of: MafiaInvestigation[] }) {
  const { copy } = useArcadeCopy();
  return of.map(({ round, targetSeat, isMafia }) => {
    const name = seatName(table, targetSeat);
    const text = isMafia
      ? copy('Night {round}: {name} is Mafia', 'ليلة {round}: {name} من المافيا', { round, name })
      : copy('Night {round}: {name} is not Mafia', 'ليلة {round}: {name} مو من المافيا', { round, name });
    return <Line key={`${round} ${targetSeat}`} text={text} />;
  });
}

interface MovesProps extends BoardProps<MafiaView> {
  /**
   * The tap of this phase alone, without the fallback to a choice already sent that the roster's
   * mark has.
   */
  target: Seat | null;
  card: SecretProps;
}

/** The buttons of the phase, for a player who is still in. */
function Moves({ table, busy, play, target, card }: MovesProps) {
  const { copy, line, pick } = useArcadeCopy();
  const { myNightTarget, myDayVote, myHasVoted, readyToVoteSeats, investigations, phaseDeadlineAt } =
    table.state;
  // The phase that picks the buttons is the one `mafiaTurnOf` answers, not the one in
  // `table.state`.
  const { phase, nightAction, isBarred } = mafiaTurnOf(table);
  const name = (seat: Seat) => seatName(table, seat);

  // The clock is passed on only until a target is locked. `ready` is false just for a picked seat
  // that is barred; having no pick does not hold it back, and `act` would then send a null seat.
  // After the lock, a player with a night action reads the chosen name, and one without reads this
  // round's findings.
  if (phase === 'night') {
    return (
      <NightMove
        card={card}
        openUntil={myNightTarget === null ? phaseDeadlineAt : null}
        picks={target === null ? [] : [target]}
        label={
          nightAction &&
          line('{verb} {name}', { verb: nightAction.verb, name: target === null ? '' : name(target) })
        }
        ready={target === null || !isBarred(target)}
        act={nightAction && ((yields) => play({ action: nightAction.action, targetSeat: target, yields }))}
      >
        {myNightTarget !== null &&
          (nightAction ? (
            <Line text={copy('Locked on {name}', 'اخترت {name}', { name: name(myNightTarget) })} />
          ) : (
            // The card up there is out of sight in a large town.
            <Findings table={table} of={investigations.filter(({ round }) => round === table.state.round)} />
          ))}
      </NightMove>
    );
  }
  // Both labels send the same `ready_vote`; only the wording and the count follow
  // `readyToVoteSeats`.
  if (phase === 'day') {
    const n = readyToVoteSeats.length;
    const isReady = readyToVoteSeats.some((seat) => seat === table.mySeat);
    return (
      <Slanted
        icon="hand-left"
        label={
          isReady
            ? copy('Not ready yet ({n})', 'لسا ({n})', { n })
            : copy('Ready to vote ({n})', 'جاهز للتصويت ({n})', { n })
        }
        disabled={busy}
        onPress={() => play({ action: 'ready_vote' })}
      />
    );
  }
  if (phase !== 'vote') return null;
  // Worked out even before a vote, when a null `myDayVote` would read as a skip. `myHasVoted`
  // below keeps it hidden until then.
  const voted =
    myDayVote === null || myDayVote < 0
      ? copy('You skipped.', 'ما صوّت على أحد.')
      : copy('You voted for {name}.', 'صوّت على {name}.', { name: name(myDayVote) });
  // The `when` text changes with the pick, as from `voting null` to `voting 3`. Voting needs a
  // target, while skipping sends a null seat whatever is picked. Neither button looks at
  // `myHasVoted`, so both can still be pressed after a vote.
  return (
    <InSight when={`voting ${target}`}>
      <TimeLeft deadline={phaseDeadlineAt} about={myHasVoted ? voted : undefined} />
      <Slanted
        icon="checkmark"
        label={
          target === null
            ? pick(CHOOSE_A_PLAYER)
            : copy('Vote {name}', 'صوّت على {name}', { name: name(target) })
        }
        disabled={busy || target === null}
        onPress={() => play({ action: 'cast_vote', targetSeat: target })}
      />
      <Slanted
        quiet
        icon="play-skip-forward"
        label={copy('Skip vote', 'ما أصوّت')}
        disabled={busy}
        onPress={() => play({ action: 'cast_vote', targetSeat: null })}
      />
    </InSight>
  );
}

const styles = StyleSheet.create({
  tag: {
    alignSelf: 'flex-start',
    paddingHorizontal: 10,
    paddingVertical: 2,
    borderRadius: 12,
    borderWidth: 1,
  },
});
