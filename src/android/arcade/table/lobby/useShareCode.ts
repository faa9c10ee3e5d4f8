import { alert } from '@/design/controls/alert';
import { shareText } from '@/media/share';
import { useArcadeCopy } from '../../ui';

export function useShareCode(code: string) {
  const { copy, plain } = useArcadeCopy();
  const message = plain('Join my Zemb Arcade table: {code}', 'ادخل طاولتي في أركيد زمب: {code}', { code });
  // Where nothing can be shared or copied, the words are shown to be passed on by hand.
  const run = () => shareText(message).catch(() => alert(message));
  return { label: copy('Share the code', 'شارك الكود'), run };
}
