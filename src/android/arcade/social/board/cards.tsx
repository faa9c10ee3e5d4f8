import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAfter } from '@/core/time/debounce';
import { serverNow } from '@/core/time/serverNow';
import { useWhenLeft } from '@/core/time/whileShown';
import { Icon, type IconName } from '@/design/controls/Icon';
import type { Pair } from '@/design/sentence';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { TapSubject } from '@/platform/touch/secondTap';
import { Tap } from '@/platform/touch/tap';
import { useGuard } from '@/platform/window/guard';
import { usePrivateNews } from '../../chat/usePrivateNews';
import type { Seat } from '../../seats';
import { InSight } from '../../table/InSight';
import type { ArcadeRoom } from '../../table/room';
import { Card, Countdown, GOLD, Slanted, useArcadeCopy, useInk } from '../../ui';
import { phaseTitle, townAt } from '../phases';
import { BAD, CHOOSE_A_PLAYER } from './town';

const NIGHT = '#7C83F2';
const LINES_SHOWN = 8;
const READING_MS = 20_000;
/** What is sent this long before the night ends still arrives. */
const LAST_CALL_MS = 1000;

const SKIES = {
  night: ['moon', NIGHT],
  day: ['sunny', GOLD],
  vote: ['hand-left', BAD],
  rest: ['flag', undefined],
} satisfies Record<string, [IconName, string | undefined]>;

export type Sky = keyof typeof SKIES;

interface PhaseProps {
  title: string;
  sky: Sky;
  headline?: string | null;
  deadline?: number | null;
}

/** What time of day it is in the town, and for how much longer. */
export function Phase({ title, sky, headline, deadline }: PhaseProps) {
  const { token } = useZuiTheme();
  const [icon, tint] = SKIES[sky];
  return (
    <Card style={[styles.close, !!tint && { borderColor: tint, backgroundColor: `${tint}1F` }]}>
      <View style={styles.row}>
        <Icon name={icon} size={20} color={tint ?? token('fg2')} />
        <Text role="heading" aria-live="polite" size={20} weight="bold" tone="fg" style={styles.title}>
          {title}
        </Text>
        {!!deadline && <Countdown deadline={deadline} size={14} />}
      </View>
      {!!headline && (
        <Text aria-live="polite" size={13} tone="quiet" style={styles.centered}>
          {headline}
        </Text>
      )}
    </Card>
  );
}

/** The role card, shut or open. */
export interface SecretProps {
  shown: boolean;
  turn(shown: boolean): void;
}

/**
 * Whether it lies open. Everybody opens it to act by night, often from further down, where it is out of sight. So it shuts
 * by itself with each phase: it would tell a neighbour the role all day. `unread`: not opened since the night.
 */
export function useRoleCard(phase: string, day: number) {
  // Whoever has begun to read at dawn reads on.
  const stage = phase === 'dawn' ? 'day' : phase;
  const [card, lay] = useState({ stage, shown: false, readOn: 0 });
  const shown = card.shown && card.stage === stage;
  // Not only hidden: else it would lie open again when the day goes on after a vote.
  if (card.stage !== stage) lay({ ...card, stage, shown: false });
  const turn = (open: boolean) =>
    lay({ stage, shown: open, readOn: open && stage === 'day' ? day : card.readOn });
  // By day phones lie on the table, for minutes.
  const byDay = shown && phase !== 'night';
  useAfter(byDay, byDay ? READING_MS : null, () => turn(false));
  // Whoever comes back does so in front of others, who also see the list of recent apps.
  useWhenLeft(() => turn(false));
  useGuard(shown);
  return { shown, turn, unread: stage === 'day' && card.readOn !== day };
}

const OPEN_NOW: Pair = ['Everybody opens their card now', 'الكل يفتح بطاقته الحين'];

/** Hides what it holds from a neighbour's glance until it is tapped. `asks`: whoever opened theirs alone would stand out. */
export function Secret({
  children,
  shown,
  turn,
  asks,
}: SecretProps & { children: ReactNode; asks?: boolean }) {
  const { copy, pick } = useArcadeCopy();
  const { token } = useZuiTheme();
  return (
    <Tap role="button" expanded={shown} onPress={() => turn(!shown)}>
      <Card style={[styles.close, styles.untouched, shown && styles.open]}>
        {shown ? (
          children
        ) : (
          <View style={styles.row}>
            <Icon name={asks ? 'eye' : 'eye-off'} size={16} color={token('fg2')} />
            <Text size={14} weight="bold" tone={asks ? 'fg' : 'quiet'}>
              {asks ? pick(OPEN_NOW) : copy('Tap to see your role and clues', 'اضغط تشوف دورك ومعلوماتك')}
            </Text>
          </View>
        )}
      </Card>
    </Tap>
  );
}

/** One centred sentence, in the colour of its side if it has one. */
export function Line({ text, color, size = 14 }: { text: string; color?: string; size?: number }) {
  const ink = useInk();
  return (
    <Text
      size={size}
      weight={size > 14 ? 'bold' : 'semibold'}
      tone="fg"
      style={[styles.centered, !!color && { color: ink(color) }]}
    >
      {text}
    </Text>
  );
}

/** Above the buttons of a vote: in a large town the phase, its countdown and the nominee lie out of sight up there. */
export function TimeLeft({ deadline, about }: { deadline: number | null; about?: string }) {
  const { copy } = useArcadeCopy();
  if (!deadline) return null;
  return (
    <View style={styles.row}>
      <View style={styles.title}>
        <Line text={about ?? copy('Time left', 'الوقت الباقي')} />
      </View>
      <Countdown silent deadline={deadline} size={14} />
    </View>
  );
}

/** For what lies over the board: whoever writes there would miss the vote, or the end of their time. */
export function TimeOfDay({ table }: { table: ArcadeRoom }) {
  const { pick } = useArcadeCopy();
  const town = townAt(table);
  if (!town) return null;
  return (
    <View style={styles.row}>
      <Text aria-live="polite" size={14} weight="bold" tone="fg">
        {phaseTitle(town, pick)}
      </Text>
      {!!town.phaseDeadlineAt && <Countdown silent deadline={town.phaseDeadlineAt} size={14} />}
    </View>
  );
}

interface NightMoveProps {
  card: SecretProps;
  picks: Seat[];
  /** How many it takes. */
  count?: number;
  /** What is done with them, and whether it can be. Whoever has nothing to do with them pretends. */
  label?: string;
  ready?: boolean;
  /** What was only picked as the night ends `yields` to what a partner has chosen. */
  act?(yields?: boolean): void;
  /** When the night ends, unless a choice has been made. */
  openUntil: number | null;
  /** Long enough to fill both lines. */
  question?: string;
  /** What has been chosen. */
  children?: ReactNode;
}

/**
 * By night every living player whose card is open picks players and presses this button, for a neighbour sees hands that rest
 * and buttons that others do not have. It does not even fade while a choice is on its way, and always stands below two lines.
 */
export function NightMove({
  card,
  picks,
  count = 1,
  label,
  ready = true,
  act = () => {},
  openUntil,
  question,
  children,
}: NightMoveProps) {
  const { copy, pick } = useArcadeCopy();
  const news = usePrivateNews();
  const enough = picks.length >= count;
  const complete = enough && ready;
  // Many a newcomer picks somebody, takes that for the choice and shuts the card.
  useAfter(openUntil, openUntil && openUntil - serverNow() - LAST_CALL_MS, () => {
    // A phone that was locked meanwhile comes to it in another night.
    if (complete && openUntil && serverNow() < openUntil) act(true);
  });
  // It opens the card too, which in a large town lies out of sight up there, and the night is short. It asks everybody: if
  // only those opened theirs who have something to do, that would tell who they are.
  if (!card.shown) return <Slanted quiet icon="eye" label={pick(OPEN_NOW)} onPress={() => card.turn(true)} />;

  const missing = picks.length ? copy('Choose another player', 'اختار لاعب ثاني') : pick(CHOOSE_A_PLAYER);
  const rule = label
    ? copy('Everybody chooses now', 'الكل يختار الحين')
    : copy('Pretend, so nobody can tell who acts', 'مثّل مثل غيرك، عشان ما ينعرف من له دور');
  return (
    <InSight when={enough && `picked ${picks}`}>
      <View style={styles.twoLines}>
        <Line text={question ?? news ?? copy('The town sleeps…', 'المدينة نايمة…')} />
        {!question && (children || <Line text={rule} />)}
      </View>
      <Slanted
        quiet
        icon="moon"
        label={complete ? (label ?? copy('Pretend to choose', 'سوّ نفسك تختار')) : missing}
        disabled={!complete}
        onPress={() => act()}
      />
    </InSight>
  );
}

/** Like all that a card holds, it has no colour of its side: red is seen from where nobody could read it. */
export function RoleName({ name, duty }: { name: string; duty: string }) {
  // In place of what its player has read before: a card that grew would be seen, too.
  const news = usePrivateNews();
  return (
    <>
      <Line text={name} size={18} />
      {news ? (
        <Line text={news} />
      ) : (
        <Text size={13} tone="quiet" style={styles.centered}>
          {duty}
        </Text>
      )}
    </>
  );
}

/** The last lines of the match's log, the newest on top. */
export function History({ title, lines }: { title: string; lines: string[] }) {
  if (lines.length === 0) return null;
  return (
    <Card style={styles.close}>
      <Text size={12} weight="bold" tone="quiet">
        {title}
      </Text>
      {lines
        .slice(-LINES_SHOWN)
        .reverse()
        .map((line, age) => (
          <Text key={age} size={13} tone={age === 0 ? 'fg' : 'quiet'}>
            {line}
          </Text>
        ))}
    </Card>
  );
}

interface TownProps {
  width: number;
  /** As the card turns, by itself too, all below it moves. */
  cardOpen: boolean;
  children: ReactNode;
}

export const Town = ({ width, cardOpen, children }: TownProps) => (
  <TapSubject value={String(cardOpen)}>
    <View style={[styles.town, { width }]}>{children}</View>
  </TapSubject>
);

const styles = StyleSheet.create({
  town: { alignSelf: 'center', gap: 10 },
  close: { gap: 6 },
  untouched: { pointerEvents: 'none' },
  // Whoever knows partners would else have the largest card: this is room for all that the first night tells.
  open: { minHeight: 168, justifyContent: 'center' },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8 },
  title: { flexShrink: 1, textAlign: 'center' },
  // On a wide phone a question in one line would lift the button, for those alone who are asked.
  twoLines: { alignSelf: 'center', maxWidth: 328 },
  centered: { textAlign: 'center' },
});
