/*
 * Shows a label that, for an eligible account, counts taps and on the fifth posts the opposite of
 * the current access. The server's answer then decides the dot beside the label and the short
 * notice beneath it. Others get the plain label or nothing.
 */
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAction } from '@/core/action';
import { request } from '@/core/api';
import { useRemote } from '@/core/data/remote';
import { useAfter } from '@/core/time/debounce';
import { useCopy } from '@/design/copy';
import { Tap } from '@/platform/touch/tap';
import { type GirlsOnlyAccess, SETTINGS_PATH, type SentGirlsOnlyAccess } from '../accountSettings';
import { Note } from '../form/rows';
import { useMirror } from '../mirror';

const PATH = `${SETTINGS_PATH}/girls-only-access`;
const TAPS = 5;
/**
 * Measured from one tap to the next, not over the whole run, so five taps may take up to 12
 * seconds: four pauses of 3000 ms.
 */
const LONGEST_PAUSE_MS = 3000;
const NOTICE_MS = 2400;

/** The version's label. For those who may have it, five quick taps switch the girls-only access. */
export function AboutVersionRow({
  label,
  hiddenWhenIneligible = false,
}: {
  label: string;
  hiddenWhenIneligible?: boolean;
}) {
  const { copy } = useCopy();
  const { row } = useMirror();
  const access = useRemote<GirlsOnlyAccess>(PATH).data;
  const { busy, run } = useAction();
  // Undefined until this row has switched something; from then on it outranks the fetched
  // access.enabled, false included.
  const [switched, setSwitched] = useState<boolean>();
  const [notice, setNotice] = useState('');
  const taps = useRef({ count: 0, lastAt: 0 });
  useAfter(notice, notice ? NOTICE_MS : null, () => setNotice(''));
  // Access that has not arrived yet counts as not eligible. The hooks all stand above this return,
  // so their order stays the same on each render.
  if (!access?.eligible)
    return hiddenWhenIneligible ? null : (
      <Note tone="quiet" size={12}>
        {label}
      </Note>
    );

  const enabled = switched ?? access.enabled;
  function tap() {
    if (busy) return;
    const now = Date.now();
    const count = now - taps.current.lastAt <= LONGEST_PAUSE_MS ? taps.current.count + 1 : 1;
    // The fifth tap clears the count before the request starts, so a failed request needs five
    // fresh taps.
    taps.current = count < TAPS ? { count, lastAt: now } : { count: 0, lastAt: 0 };
    if (count < TAPS) return;
    run(async () => {
      const stored = await request<{ enabled: boolean }>(PATH, {
        method: 'POST',
        body: { enabled: !enabled } satisfies SentGirlsOnlyAccess,
        again: true,
      });
      setSwitched(stored.enabled);
      setNotice(
        stored.enabled
          ? copy('Girls-only access enabled', 'تم تفعيل وضع البنات فقط')
          : copy('Girls-only access disabled', 'تم إيقاف وضع البنات فقط'),
      );
    });
  }

  return (
    <View>
      <Tap role="button" margin={10} onPress={tap} style={[styles.line, row]}>
        <Note tone="quiet" size={12}>
          {label}
        </Note>
        {enabled && <View style={styles.dot} />}
      </Tap>
      {!!notice && (
        <Note tone="quiet" size={11}>
          {notice}
        </Note>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  line: { alignItems: 'center', gap: 6 },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: '#EC4899', opacity: 0.8 },
});
