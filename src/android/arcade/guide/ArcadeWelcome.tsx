/*
 * Leads a newcomer through the pages of GUIDE one at a time, with the page number as its only
 * state. Skipping and finishing both end in the same done callback, which the parent has to
 * supply.
 */
import { useState } from 'react';
import { useFirstTime } from '@/core/data/firstTime';
import { useStepBack } from '@/core/shell/stepBack';
import { Text } from '@/design/Text';
import { ArcadePage, Slanted, TextButton, useArcadeCopy } from '../ui';
import { GuideBody } from './GuideBody';
import { GUIDE } from './walkthrough';

export const useArcadeWelcome = () => useFirstTime('zemb.arcade.welcome.v1');

/** The walkthrough of a first visit to the arcade. */
export function ArcadeWelcome({ done }: { done(): void }) {
  const { ar, copy } = useArcadeCopy();
  // Counts from 1 for the title, so the guide is read at page - 1.
  const [page, setPage] = useState(1);
  const previous = () => setPage(page - 1);
  // Stepping back turns a page only from the second one on; the first has none before it.
  useStepBack(previous, page > 1);

  // The key makes React build each page anew, so nothing such as a scroll position carries over.
  return (
    <ArcadePage
      key={page}
      low
      title={copy('{page} of {count}', '{page} من {count}', { page, count: GUIDE.length })}
      trailing={<TextButton label={copy('Skip', 'تخطّي')} onPress={done} />}
    >
      <GuideBody guide={GUIDE[page - 1]} on="page" />
      {page < GUIDE.length ? (
        <Slanted
          label={copy('Next', 'التالي')}
          icon={ar ? 'arrow-back' : 'arrow-forward'}
          onPress={() => setPage(page + 1)}
        />
      ) : (
        <Slanted label={copy('Start playing', 'يلا نلعب')} icon="play" onPress={done} />
      )}
      {/* Its room is kept, so that "Next" has the same place on every page. */}
      {page > 1 ? (
        <TextButton label={copy('Previous', 'السابق')} onPress={previous} />
      ) : (
        <Text size={14}> </Text>
      )}
    </ArcadePage>
  );
}
