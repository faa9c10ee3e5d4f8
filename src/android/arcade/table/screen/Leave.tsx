import { useIsFocused } from 'expo-router';
import { useAction } from '@/core/action';
import { request } from '@/core/api';
import { useSession } from '@/core/session';
import { useAppCovered } from '@/core/shell/covers';
import { useGoBack } from '@/core/shell/goBack';
import { useInFront } from '@/core/shell/inFront';
import { ask } from '@/design/controls/alert';
import { useBackButton } from '@/platform/keys/backButton';
import { useReloadQuestion } from '@/platform/system/reloadQuestion';
import { tableFacts } from '../../catalogue';
import { TextButton, useArcadeCopy } from '../../ui';
import { type ArcadeRoom, isOutOfMatch, roomPath, type TableSource } from '../room';

/** An action that cannot be taken back: it asks first, in its own words. */
function useLastStep(label: string, step: () => void) {
  const { copy } = useArcadeCopy();
  async function run() {
    if (await ask({ title: label, yes: label, no: copy('Cancel', 'إلغاء'), destructive: true })) step();
  }
  return { label, run };
}

export function useForfeit({ play }: TableSource) {
  const { copy } = useArcadeCopy();
  return useLastStep(copy('Forfeit match', 'انسحب من المباراة'), () => play({ action: 'forfeit' }));
}

/**
 * The way back to the arcade. A match on this phone ends with its screen, and friends pass the phone from hand to hand: there
 * it asks first, once somebody has moved.
 */
export function useWayOut({ table, offline }: TableSource): () => void {
  const { copy } = useArcadeCopy();
  const goBack = useGoBack('/arcade');
  const wouldEnd = offline && table?.status === 'playing' && table.version > 1;
  async function leave() {
    const agreed =
      !wouldEnd ||
      (await ask({
        title: copy('Leave this match?', 'تطلع من المباراة؟'),
        message: copy("You can't go on with it later.", 'ما تقدر تكملها بعدين.'),
        yes: copy('Leave', 'اطلع'),
        no: copy('Cancel', 'إلغاء'),
        destructive: true,
      }));
    if (agreed) goBack();
  }
  const inFront = useIsFocused();
  const covered = useAppCovered();
  useBackButton(
    () => {
      void leave();
      return true;
    },
    wouldEnd && inFront && !covered,
  );
  useReloadQuestion(wouldEnd);
  return leave;
}

interface LeaveProps {
  source: TableSource;
  table: ArcadeRoom;
  fail(text: string): void;
}

export function Leave({ source, table, fail }: LeaveProps) {
  const { copy } = useArcadeCopy();
  const goBack = useGoBack('/arcade');
  const inFront = useInFront();
  const leaving = useAction();
  const { userId } = useSession();
  const forfeit = useForfeit(source);
  // Before the match the table goes with its host, whoever else sits there.
  const closes = table.hostUserId === userId && table.status === 'lobby';
  const label = closes ? copy('Delete table', 'امسح الطاولة') : copy('Leave table', 'اطلع من الطاولة');
  const leave = useLastStep(label, () =>
    leaving.run(
      async (wanted) => {
        await request(roomPath(table.id), { method: 'DELETE', again: true });
        if (wanted() && inFront()) goBack();
      },
      { fallback: copy('Please try again.', 'حاول مرة ثانية.'), onError: fail },
    ),
  );

  const playing = table.status === 'playing';
  // The town goes on as it is: a role that left it would give itself away.
  if (table.mySeat === null || (playing && tableFacts(table.game)?.storyteller)) return null;
  const hasRivals = table.seats.filter(({ isBot }) => !isBot).length > 1;
  const step = playing && hasRivals && !isOutOfMatch(table) ? forfeit : leave;
  return <TextButton label={step.label} onPress={step.run} />;
}
