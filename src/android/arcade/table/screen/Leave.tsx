import { useAction } from '@/core/action';
import { request } from '@/core/api';
import { useGoBack } from '@/core/shell/goBack';
import { useInFront } from '@/core/shell/inFront';
import { ask } from '@/design/controls/alert';
import { tableFacts } from '../../catalogue';
import { TextButton, useArcadeCopy } from '../../ui';
import { type ArcadeRoom, hasGivenUp, roomPath, type TableSource } from '../room';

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
  const forfeit = useForfeit(source);
  const leave = useLastStep(copy('Leave table', 'اطلع من الطاولة'), () =>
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
  const { label, run } = playing && hasRivals && !hasGivenUp(table) ? forfeit : leave;
  return <TextButton label={label} onPress={run} />;
}
