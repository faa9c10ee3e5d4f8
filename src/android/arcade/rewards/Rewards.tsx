/*
 * Shows what the player has earned and lets them claim what is due. `Rewards` waits for the stored
 * progress and hands it to `Earnings`, which compares it with today's date to decide what can be
 * claimed. A claim goes to the server, and its failure ends up in the notice at the top.
 */
import { useAction } from '@/core/action';
import { utcDay } from '@/core/time/dates';
import { useToday } from '@/core/time/whileShown';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { type ArcadeProgress, CHALLENGES, canCheckIn, checkInSlot, medals } from '../progress';
import { ArcadePage, Caption, Slanted, useArcadeCopy } from '../ui';
import { claimChallengeOnServer, claimCheckInOnServer } from './progressStore';
import { ChallengeCard, CheckInStrip, CoinCard, MedalGrid } from './rewardCards';
import { SettingsButton } from './SettingsButton';
import { useProgress } from './useProgress';

/** The coins, the daily check-in, today's challenges and the medals. */
export function Rewards() {
  const { copy } = useArcadeCopy();
  const [progress] = useProgress();
  return (
    <ArcadePage title={copy('Rewards', 'المكافآت')} trailing={<SettingsButton />}>
      {progress ? <Earnings progress={progress} /> : <Loading kind="grid" />}
    </ArcadePage>
  );
}

function Earnings({ progress }: { progress: ArcadeProgress }) {
  const { copy } = useArcadeCopy();
  // One action serves the check-in and the challenges alike, so a claim under way makes all of
  // them busy.
  const { busy, error, run } = useAction();
  // The server's counts are matched against the UTC day. At 01:00 on 10 March in a zone three
  // hours ahead, today is still 9 March here.
  const today = useToday(utcDay);
  // Nothing is offered before the server has told what today holds.
  const counters = progress.verifiedRewards?.day === today ? progress.verifiedRewards : undefined;
  const due = canCheckIn(progress, today);

  // A claim that didn't go through answers null instead of throwing. The throw here turns that
  // into an error that `run` can report.
  const claim = (ask: () => Promise<ArcadeProgress | null>) =>
    run(async () => {
      if (!(await ask()))
        throw new Error(
          copy('Couldn’t claim your reward. Try again.', 'ما قدرنا نسجّل المكافأة، جرّب مرة ثانية.'),
        );
    });

  // Without counts for today the challenges stand at 0 and unclaimed, and the check-in button
  // stays disabled even when a check-in is due.
  return (
    <>
      {error && <Notice message={error} />}
      <CoinCard coins={progress.coins} />
      <Caption text={copy('Daily check-in', 'تسجيل اليوم')} />
      <CheckInStrip done={progress.checkIns} slot={checkInSlot(progress, today)} />
      <Slanted
        label={due ? copy('Check in', 'سجّل') : copy('Checked in today', 'سجّلت اليوم')}
        icon="gift"
        disabled={!counters || busy || !due}
        onPress={() => claim(claimCheckInOnServer)}
      />
      <Caption text={copy("Today's challenges", 'تحديات اليوم')} />
      {CHALLENGES.map((challenge) => (
        <ChallengeCard
          key={challenge.id}
          challenge={challenge}
          count={counters?.[challenge.of] ?? 0}
          claimed={!!counters && progress.claimed.includes(challenge.id)}
          busy={busy}
          claim={() => claim(() => claimChallengeOnServer(challenge.id))}
        />
      ))}
      <Caption text={copy('Medals', 'الميداليات')} />
      <MedalGrid medals={medals(progress)} />
    </>
  );
}
