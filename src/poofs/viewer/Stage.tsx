/*
 * Draws one Poof's photo, or what stands in for it, and turns touches into ways out. `Content`
 * picks what to draw from the kind of photo and from `clear`, and `Glide` fades it away once
 * `leaving` is set. A layer without content of its own lies over all of it and takes the touches,
 * so nothing beneath can be pressed. A touch is remembered when it lands and judged when it lifts.
 */
import { useContext, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { DARK_GROUND } from '@/design/controls/Cover';
import { Icon } from '@/design/controls/Icon';
import { useCopy } from '@/design/copy';
import { Spinner } from '@/design/states/Spinner';
import { Text } from '@/design/Text';
import { Glide } from '@/platform/motion/animated';
import { Picture } from '@/platform/pictures/picture';
import { SecureSurface } from '@/platform/pictures/secureSurface';
import { Concerned, isStray } from '@/platform/touch/secondTap';
import { activatedBy } from '@/platform/touch/surface';
import { OWN_GESTURES, TAKES_TOUCHES, type Touch, touchOf } from '@/platform/touch/touches';
import type { BoofPhoto } from '../boofCalls';
import { BoofWatermark } from './BoofWatermark';
import { LEAVE_TIME } from './useShowing';
import { type Exit, exitOf } from './viewing';

const SHOWN = { opacity: 1, scale: 1 };
/**
 * On leaving, the photo fades out and grows by 7 percent over `LEAVE_TIME`.
 */
const GONE = { opacity: 0, scale: 1.07 };
/**
 * As a Bézier curve these points give exactly 2t − t²: fast at first, then slowing down. Halfway
 * through the time, three quarters of the way is done.
 */
const QUADRATIC_OUT = [1 / 3, 2 / 3, 2 / 3, 1] as const;

interface StageProps {
  /** Null while it loads. */
  photo: BoofPhoto | null;
  /** Whether the photo may be seen unblurred. */
  clear: boolean;
  leaving: boolean;
  /**
   * Comes from the secure surface alone, as does `onBroken`; the blurred picture and the vanished
   * notice report neither.
   */
  onShown(): void;
  onBroken(): void;
  onFinger(down: boolean): void;
  onExit(exit: Exit): void;
}

/** The whole photo, or what stands in its place, under a layer that takes the touches. */
export function Stage({ photo, clear, leaving, onShown, onBroken, onFinger, onExit }: StageProps) {
  const { copy } = useCopy();
  // Where the present touch landed, or null between touches. A ref is enough, since nothing drawn
  // depends on it.
  const start = useRef<Touch | null>(null);
  const subject = useContext(Concerned);
  // Keeps the remembered touch and the reported finger in step. A touch that the system takes away
  // also ends here with null; otherwise the Poof would be held up by a finger that is gone.
  const touch = (down: Touch | null) => {
    start.current = down;
    onFinger(down !== null);
  };
  return (
    <>
      <Glide to={leaving ? GONE : SHOWN} duration={LEAVE_TIME} ease={QUADRATIC_OUT} style={styles.stage}>
        <Content photo={photo} clear={clear} onShown={onShown} onBroken={onBroken} />
      </Glide>
      <View
        {...TAKES_TOUCHES}
        {...activatedBy(() => onExit('next'))}
        role="button"
        aria-label={copy('Next Poof', 'البوف التالي')}
        onResponderGrant={(event) => touch(touchOf(event))}
        onResponderRelease={(event) => {
          const lifted = touchOf(event);
          // Has to be worked out before `touch(null)`, which clears the start it needs. A lift
          // without a known start leads nowhere.
          const exit = start.current && exitOf(start.current, lifted);
          touch(null);
          // The second tap on what has opened the Poof must not skip it.
          if (exit && !isStray(lifted, 'Next Poof', subject)) onExit(exit);
        }}
        onResponderTerminate={() => touch(null)}
        style={[StyleSheet.absoluteFill, OWN_GESTURES]}
      />
    </>
  );
}

type ContentProps = Pick<StageProps, 'photo' | 'clear' | 'onShown' | 'onBroken'>;

/**
 * The order of the checks matters: the loading, failed and vanished cases are dealt with first, so
 * that what follows can rely on `dataUrl`.
 */
function Content({ photo, clear, onShown, onBroken }: ContentProps) {
  const { copy } = useCopy();
  if (!photo) return <Spinner size="large" color="#FFFFFF" />;
  // The stage stays empty, as the viewer modal shows the failure's message in the header.
  if (photo.kind === 'failed') return null;
  if (photo.kind === 'vanished') {
    return (
      <View style={styles.vanished}>
        <Icon name="sparkles" size={44} color="#FDE68A" />
        <Text size={21} weight="bold" style={styles.words}>
          {copy('Poof! It vanished.', 'بوف! اختفى البوف.')}
        </Text>
        <Text size={15} style={[styles.words, styles.faint]}>
          {copy(
            'This photo could only be viewed once, though replies stay open until 24h.',
            'تُعرض هذه الصورة مرة واحدة فقط، وتستمر الردود حتى ٢٤ ساعة.',
          )}
        </Text>
      </View>
    );
  }
  // Needs both: leave to show the photo clear, and a platform that has the secure surface. If
  // either is missing, the code falls through to the blurred picture, and the hint about the
  // Android app appears only where the surface itself is missing.
  if (clear && SecureSurface) {
    return (
      <>
        <SecureSurface
          data={photo.dataUrl}
          fill={false}
          backdrop={DARK_GROUND}
          onShown={onShown}
          onBroken={onBroken}
          style={styles.whole}
        />
        <BoofWatermark handle={photo.viewerHandle} />
      </>
    );
  }
  return (
    <>
      <Picture uncached uri={photo.dataUrl} fit="contain" blur={18} style={styles.whole} />
      <View style={styles.chip}>
        <Text size={15} weight="semibold" style={styles.words}>
          {copy('Protected Poof', 'بوف محمي')}
        </Text>
        {!SecureSurface && (
          <Text size={13} style={styles.words}>
            {copy('Open it in the Android app.', 'العرض في تطبيق الأندرويد فقط.')}
          </Text>
        )}
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  stage: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  whole: { position: 'absolute', top: 0, left: 0, width: '100%', height: '100%' },
  vanished: { alignItems: 'center', gap: 10, paddingHorizontal: 40 },
  words: { color: '#FFFFFF', textAlign: 'center' },
  faint: { opacity: 0.7 },
  chip: { paddingHorizontal: 16, paddingVertical: 8, borderRadius: 999, backgroundColor: 'rgba(0,0,0,0.45)' },
});
