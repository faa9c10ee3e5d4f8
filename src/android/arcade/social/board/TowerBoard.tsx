/*
 * Lays out the whole Water Tower board for players, onlookers and the Storyteller alike.
 * `towerTurnOf` works out from the table what the viewer may do, and both the board and `Moves` go
 * by it. The picks and the open or shut role card are held in `TowerBoard`, because the roster,
 * the role card and the buttons must agree on them. A tap in the roster changes the picks, `Moves`
 * turns them into a move for `play`, and the outcome comes back in `table.state`.
 */
import { useState } from 'react';
import { dotted } from '@/core/dotted';
import { useAfter } from '@/core/time/debounce';
import type { IconName } from '@/design/controls/Icon';
import { TapSubject } from '@/platform/touch/secondTap';
import { calledHere, numberedSeat, type Seat } from '../../seats';
import { InSight } from '../../table/InSight';
import { type ArcadeRoom, type BoardProps, eventLine, isNight, seatName } from '../../table/room';
import { Slanted, useArcadeCopy } from '../../ui';
import { phaseTitle } from '../phases';
import type { WaterTowerMove } from '../waterTower';
import { SIDES, WATER_TOWER_ROLES } from '../waterTowerRoles';
import type { WaterTowerPhase } from '../waterTowerState';
import type { WaterTowerView } from '../waterTowerView';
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
import { Roster } from './Roster';
import { Storyteller } from './Storyteller';
import { TownNotes } from './TownNotes';
import { afterPick, towerRoster, towerTurnOf } from './towerTurn';
import { BAD, CHOOSE_A_PLAYER, GOOD, listOf } from './town';
import { usePhasePick } from './usePhasePick';

/**
 * A `Record` over the phase type, so a phase added there does not compile until it has a sky here.
 */
const SKY: Record<WaterTowerPhase, Sky> = {
  lobby: 'rest',
  night: 'night',
  night_review: 'night',
  dawn: 'day',
  day: 'day',
  nomination_vote: 'vote',
  dusk: 'night',
  finished: 'rest',
};

export function TowerBoard(props: BoardProps<WaterTowerView>) {
  const { table, width, busy, play, onPlayer } = props;
  const { state, mySeat } = table;
  const { phase, dayNumber, nomination } = state;
  const { copy, pick } = useArcadeCopy();
  // Whoever is asked late in the night has picked for show until then.
  const asked = state.myNightPrompt !== null;
  // The key holds more than the phase: as a prompt arrives it goes from `night-2-false` to
  // `night-2-true`, which keeps picks made for show apart from the real answer.
  const [picks, setPicks] = usePhasePick<Seat[]>(`${phase}-${dayNumber}-${asked}`, []);
  // Set only by the roster of whoever tells the story; for all others it stays null.
  const [tokenSeat, setTokenSeat] = useState<Seat | null>(null);
  // One call for the whole board. `unread` only feeds `asks`, and the rest, `shown` and `turn`,
  // goes to both `Role` and `Moves`, so that either can open the same card.
  const { unread, ...card } = useRoleCard(phase, dayNumber);
  const { live, tellsTheStory, picksByNight, pickable, pickCount } = towerTurnOf(table);
  // Comes out as false, null or a name, hence the `!!` where it is drawn.
  const nominee = phase === 'nomination_vote' && nomination && seatName(table, nomination.nomineeSeat);
  // Once the day is over, the log tells what became of them.
  const condemned = ['day', 'nomination_vote'].includes(phase) ? (nomination?.onTheBlockSeat ?? -1) : -1;
  // With the card shut at night the roster shows neither who can be picked nor who is, as both
  // would hint at a role. The picks themselves stay: they are back when the card opens, and
  // `NightMove` may still send them as the night ends. Whoever has no role is not veiled.
  const veiled = phase === 'night' && state.myRole !== null && !card.shown;
  // Looks up the log entry with the same text as the winner's reason, because `eventLine` takes an
  // entry and not a bare sentence. Without a match there is no headline.
  const verdict = state.publicLog.find(({ text }) => text === state.winnerReason);

  // `condemned` is -1 when nobody is on the block, so the test is `>= 0` and seat 0 gets its line
  // too. A roster tap opens reminders for whoever tells the story and changes the picks for
  // everybody else. The notes need a seat of zero or above.
  return (
    <Town width={width} cardOpen={card.shown}>
      <Phase
        title={phaseTitle(state, pick)}
        sky={SKY[phase]}
        headline={verdict && pick(eventLine(verdict))}
        deadline={live ? state.phaseDeadlineAt : null}
      />
      {state.winnerTeam === 'good' && <Line size={18} color={GOOD} text={copy('Good wins.', 'فاز الخير.')} />}
      {state.winnerTeam === 'evil' && <Line size={18} color={BAD} text={copy('Evil wins.', 'فاز الشر.')} />}
      {/* The night's clues come at dawn, and not to everybody. Until then the Storyteller may write to any one of them. */}
      <Role table={table} asks={unread || (isNight(table.game, phase) && !picksByNight)} {...card} />
      {!!nominee && (
        <Line size={16} text={copy('{nominee} is nominated', '{nominee} مرشّح للإعدام', { nominee })} />
      )}
      {condemned >= 0 && (
        <Line
          color={BAD}
          text={copy('On the block: {name} ({votes})', 'على المقصلة: {name} ({votes})', {
            name: seatName(table, condemned),
            votes: nomination?.onTheBlockVotes ?? 0,
          })}
        />
      )}
      <Roster
        numbered
        table={table}
        entries={towerRoster(table, pick)}
        pickable={veiled ? [] : pickable}
        picked={veiled ? [] : picks}
        onPick={tellsTheStory ? setTokenSeat : (seat) => setPicks(afterPick(picks, seat, pickCount))}
        onPlayer={onPlayer}
      />
      <Moves {...props} picks={picks} card={card} />
      {tellsTheStory && (
        <Storyteller
          table={table}
          state={state}
          busy={busy}
          play={play}
          tokenSeat={tokenSeat}
          closeTokens={() => setTokenSeat(null)}
        />
      )}
      {mySeat !== null && mySeat >= 0 && (
        <TownNotes table={table} seats={state.players.map(({ seatIndex }) => seatIndex)} />
      )}
      <History
        title={copy('Town log', 'سجل البلدة')}
        lines={state.publicLog.map((entry) => pick(eventLine(entry)))}
      />
    </Town>
  );
}

/**
 * `asks` changes only the face of the shut card; what lies inside is the same either way.
 */
interface RoleProps extends SecretProps {
  table: ArcadeRoom<WaterTowerView>;
  asks: boolean;
}

/**
 * Fills the secret card: role and duty first, then partners, bluffs and the clues of each night.
 * These are handed to `Secret` as children, which renders them only while the card is open.
 */
function Role({ table, ...card }: RoleProps) {
  const { ar, copy, line, pick } = useArcadeCopy();
  const { myRole, evilInfo, myNightInbox } = table.state;
  // Whoever has no role gets no card at all, not an empty one.
  if (!myRole) return null;
  // Undefined without `evilInfo`, and possibly empty with it; `!!team?.length` drops the line in
  // both cases. Otherwise all partners share one line.
  const team = evilInfo?.evilTeam.map(({ seatIndex, roleName }) =>
    line('{name}: {roleName}', { name: seatName(table, seatIndex), roleName }),
  );
  const bluffs = evilInfo?.bluffs ?? [];
  // In Arabic a clue that carries `told` goes through `eventLine` and loses its title; any other
  // keeps the form "title: body". The night's number follows in both.
  return (
    <Secret {...card}>
      <RoleName
        name={dotted(myRole.name, pick(SIDES[myRole.alignment]))}
        duty={pick(WATER_TOWER_ROLES[myRole.id].duty)}
      />
      {!!team?.length && <Line text={dotted(...team)} />}
      {bluffs.length > 0 && (
        <Line text={copy('Safe bluffs: {roles}', 'تقدر تدّعي: {roles}', { roles: listOf(bluffs) })} />
      )}
      {myNightInbox.map(({ id, nightNumber: night, title, body, told }) => (
        <Line
          key={id}
          // The clue comes first, for a Storyteller's may be in the other language, and a line runs like its first letter.
          text={dotted(
            ar && told ? pick(eventLine({ text: body, told })) : line('{title}: {body}', { title, body }),
            copy('Night {night}', 'ليلة {night}', { night }),
          )}
        />
      ))}
    </Secret>
  );
}

/** The moves that decide nothing. */
const QUIET: WaterTowerMove['action'][] = ['ready_for_nominations', 'start_whisper', 'leave_whisper'];

/**
 * The picks come from the board and are only read here. To change them is up to the roster.
 */
interface MovesProps extends BoardProps<WaterTowerView> {
  picks: Seat[];
  /** While it is shut nothing may show that belongs to one role. */
  card: SecretProps;
}

/** A player's buttons in this phase. */
function Moves({ table, busy, play, picks, card }: MovesProps) {
  const { copy, pick } = useArcadeCopy();
  const { players, dayNumber, myRole, myReady, myNightPrompt, myNightChoice } = table.state;
  const { nomination, nominatorSeats, nominatedSeats } = table.state;
  const { me, prompt, actsByDay, picksByNight, pickCount, whisperPartner, mayVote } = towerTurnOf(table);
  // Undefined while nothing is picked, whatever its type says. So the buttons that send it first
  // make sure that `target` was found.
  const [targetSeat] = picks;
  // Looked up only by day, so a pick made at night never brings up a button to nominate, shoot or
  // whisper. The whisper button compares with `=== null` on purpose: without a target the value is
  // undefined, and a looser test would let it through.
  const target = actsByDay ? players.find(({ seatIndex }) => seatIndex === targetSeat) : undefined;
  const name = target ? seatName(table, targetSeat) : '';
  /** Each player nominates once a day, and is nominated once. */
  const spent = nominatorSeats.some((seat) => seat === table.mySeat)
    ? copy('You nominated today', 'رشّحت اليوم')
    : nominatedSeats.includes(targetSeat) &&
      copy('{name} was nominated today', 'رشّحوا {name} اليوم', { name });
  // A plain helper, so each button is blocked alike while a move is under way. `ready` is the
  // button's own condition: to nominate, the target must be alive and `spent` false. `spent` is
  // otherwise a sentence, which then also serves as the label.
  const button = (icon: IconName, label: string, move: WaterTowerMove, ready = true) => (
    <Slanted
      quiet={QUIET.includes(move.action)}
      icon={icon}
      label={label}
      disabled={busy || !ready}
      onPress={() => play(move)}
    />
  );

  // Some are asked for nobody and only await the news of the dawn. If they had to pretend, each night would take its full minute.
  const listens = prompt?.targetCount === 0 && card.shown;
  // The delay of 0 sends the empty answer as soon as the card is open, and null sets no timer.
  // With the card shut nothing is sent, so the player must still open it.
  useAfter(listens, listens ? 0 : null, () => play({ action: 'submit_night_action', targetSeats: [] }));
  // A prompt for zero players counts as no question. `NightMove` then gets neither label nor act,
  // and its button only pretends, as for those without a prompt.
  const question = prompt?.targetCount ? prompt : null;
  /** The Watchman is asked late in the night, if at all: nobody dies in the first. */
  const mayStillBeAsked = myRole?.id === 'watchman' && dayNumber > 1 && !myNightPrompt;
  // The confirmation goes before the hint. `NightMove` leaves its children out while a question
  // stands, so this appears only without one. If it is false, `NightMove` writes its own rule in
  // that place.
  const news = myNightPrompt?.targetCount
    ? // The first one counts, and they may have tried another since. In seats, for two long names would lift the button.
      copy('Your choice is in: {seats}', 'وصل اختيارك: {seats}', {
        seats: listOf(myNightChoice.map((seat) => calledHere(numberedSeat(seat)))),
      })
    : mayStillBeAsked &&
      copy('You may still be asked: keep your card open.', 'ممكن يجيك سؤال: خل بطاقتك مفتوحة.');

  // With two to pick, the night button reads "Choose another player" after the first and "Confirm
  // (2/2)" after the second, and it needs every pick to be eligible. `NightMove` also calls `act`
  // by itself one second before the deadline if the picks are complete, so an unconfirmed choice
  // is sent too. The Marksman's button waits for an open card, since its mere presence names the
  // role.
  return (
    <>
      {picksByNight && (
        <NightMove
          card={card}
          openUntil={table.state.phaseDeadlineAt}
          question={question ? pick(WATER_TOWER_ROLES[question.roleId].duty) : undefined}
          picks={picks}
          count={pickCount}
          label={
            question
              ? copy('Confirm ({progress})', 'أكّد ({progress})', { progress: `${picks.length}/${pickCount}` })
              : undefined
          }
          ready={!question || picks.every((seat) => question.eligibleSeats.includes(seat))}
          act={question ? () => play({ action: 'submit_night_action', targetSeats: picks }) : undefined}
        >
          {!!news && <Line text={news} />}
        </NightMove>
      )}
      {actsByDay && (
        <InSight when={target && `picked ${targetSeat}`}>
          {button(
            'checkmark',
            copy('Ready for nominations', 'جاهز للترشيح'),
            { action: 'ready_for_nominations' },
            !myReady,
          )}
          {button(
            'megaphone',
            spent || (target ? copy('Nominate {name}', 'رشّح {name}', { name }) : pick(CHOOSE_A_PLAYER)),
            { action: 'nominate', targetSeat },
            target?.alive === true && !spent,
          )}
        </InSight>
      )}
      {card.shown &&
        target?.alive &&
        myRole?.id === 'marksman' &&
        !me?.usedDayAbility &&
        button('flash', copy('Shoot {name}', 'ارمِ {name}', { name }), {
          action: 'marksman_shot',
          targetSeat,
        })}
      {/* Whoever taps on until the whisper has begun would leave it again. */}
      <TapSubject value={String(whisperPartner)}>
        {whisperPartner === null ? (
          target?.activeWhisperWith === null &&
          button('chatbubbles', copy('Whisper with {name}', 'اهمس لـ {name}', { name }), {
            action: 'start_whisper',
            targetSeat,
          })
        ) : (
          <>
            {/* Many would just speak, and tell the whole town. */}
            <Line
              text={copy(
                'Whisper in the table chat: everybody hears your voice.',
                'اهمسوا في سوالف الطاولة، لأن الصوت يسمعه الكل.',
              )}
            />
            {button(
              'exit',
              copy('Leave the whisper with {name}', 'اترك الهمس مع {name}', {
                name: seatName(table, whisperPartner),
              }),
              { action: 'leave_whisper' },
            )}
          </>
        )}
      </TapSubject>
      {mayVote && nomination && (
        <InSight when="voting">
          <TimeLeft
            deadline={table.state.phaseDeadlineAt}
            about={copy('Execute {name}?', 'نعدم {name}؟', { name: seatName(table, nomination.nomineeSeat) })}
          />
          {button('checkmark', copy('Vote yes', 'صوّت نعم'), { action: 'cast_vote', vote: true })}
          {button('close', copy('Vote no', 'صوّت لا'), { action: 'cast_vote', vote: false })}
        </InSight>
      )}
    </>
  );
}
