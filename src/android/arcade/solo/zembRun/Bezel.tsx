/*
 * Draws what surrounds and covers the screen of the jump and run: a row of switches above it, and
 * a panel shown whenever the game is not being played. The switches show the look they are given
 * and report a press to the look store, holding no state themselves. The panel picks its words by
 * phase and hands each press back to its owner through two callbacks. Labels come in English and
 * Arabic through the arcade's copy function.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon, type IconName } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { Tap } from '@/platform/touch/tap';
import { SmallPrint } from '../../cards/SmallPrint';
import { useArcadeCopy } from '../../ui';
import { flipLook, type JumpRunLook, swapSkin } from './lookStore';
import type { JumpRunPhase } from './state';

const YELLOW = '#FFD23C';

/** The engraving and the four switches above the screen. */
export const Switches = memo(function Switches({ look }: { look: JumpRunLook }) {
  const { copy } = useArcadeCopy();
  return (
    <View style={styles.switches}>
      <SmallPrint>
        <Text allowFontScaling={false} size={10} weight="bold" style={styles.engraving}>
          ZEMB POCKET
        </Text>
      </SmallPrint>
      <View style={styles.buttons}>
        <BezelButton
          icon="color-palette"
          label={copy('Skin: classic or Zemb', 'الشكل: كلاسيكي أو زمب')}
          on={look.skin === 'zemb'}
          onPress={swapSkin}
        />
        <BezelButton
          icon="tv"
          label={copy('CRT scanlines', 'خطوط الشاشة')}
          on={look.scanlines}
          onPress={() => flipLook('scanlines')}
        />
        <BezelButton
          icon="musical-notes"
          label={copy('Music', 'الموسيقى')}
          on={look.music}
          onPress={() => flipLook('music')}
        />
        <BezelButton
          icon={look.sound ? 'volume-high' : 'volume-mute'}
          label={copy('Sound', 'الصوت')}
          on={look.sound}
          onPress={() => flipLook('sound')}
        />
      </View>
    </View>
  );
});

interface BezelButtonProps {
  icon: IconName;
  label: string;
  /**
   * Sets both the yellow fill and the selected state for screen readers, so the two agree.
   */
  on: boolean;
  onPress(): void;
}

/**
 * Black on yellow when on, white on the translucent disc when off.
 */
const BezelButton = ({ icon, label, on, onPress }: BezelButtonProps) => (
  <Tap role="button" label={label} selected={on} onPress={onPress} style={[styles.toggle, on && styles.on]}>
    <Icon name={icon} size={15} color={on ? '#000000' : '#FFFFFF'} />
  </Tap>
);

export interface InterludeProps {
  /**
   * Each phase needs a row in the table below; the lookup by phase is checked by the compiler.
   */
  phase: Exclude<JumpRunPhase, 'playing'>;
  score: number;
  /**
   * Read for a cleared stage: 2 gives ★★☆. It must not be negative, since `repeat` throws then.
   */
  stars: number;
  /**
   * The first button in every phase, so it means resume, next stage, retry or, after a victory, a
   * new run. The owner has to tell them apart by the phase.
   */
  onStart(): void;
  /**
   * Used by the second button after a game over. The new run offered after a victory goes through
   * `onStart` instead.
   */
  onNewRun(): void;
}

/** Lies over the screen while nothing is played. */
export const Interlude = memo(function Interlude({ phase, score, stars, onStart, onNewRun }: InterludeProps) {
  const { copy } = useArcadeCopy();
  // 4250 becomes 004250; a score of more than six digits is shown whole.
  const points = String(score).padStart(6, '0');
  const newRun = copy('NEW RUN', 'جولة جديدة');
  // Each row holds the title, the figure below it and the label of the first button. All rows are
  // built on each render and one is taken, so none may depend on its phase being the current one.
  const [title, figure, start] = {
    paused: [copy('PAUSED', 'إيقاف مؤقت'), '', copy('RESUME', 'كمّل')],
    stageClear: [
      copy('STAGE CLEAR', 'خلصت المرحلة'),
      '★'.repeat(stars).padEnd(3, '☆'),
      copy('NEXT STAGE', 'المرحلة الجاية'),
    ],
    victory: [copy('ALL 4 WORLDS CLEARED!', 'خلصت العوالم الأربعة!'), points, newRun],
    gameOver: [copy('GAME OVER', 'انتهت اللعبة'), points, copy('RETRY STAGE', 'أعد المرحلة')],
  }[phase];
  return (
    <View style={styles.veil}>
      <View style={styles.box}>
        <Text aria-live="polite" size={15} weight="bold" style={styles.title}>
          {title}
        </Text>
        {!!figure && (
          <Text size={18} weight="bold" style={styles.figure}>
            {figure}
          </Text>
        )}
        <Choice label={start} onPress={onStart} />
        {phase === 'gameOver' && <Choice label={newRun} onPress={onNewRun} />}
      </View>
    </View>
  );
});

/**
 * Borrows the yellow of a switch that is on, which is why its label is black.
 */
const Choice = ({ label, onPress }: { label: string; onPress(): void }) => (
  <Tap role="button" onPress={onPress} style={[styles.choice, styles.on]}>
    <Text size={12} weight="bold" style={styles.choiceLabel}>
      {label}
    </Text>
  </Tap>
);

/**
 * Declared after the components that use it. That works because they read it when they render,
 * after the module has been evaluated; reading it at the top level further up would throw.
 */
const styles = StyleSheet.create({
  switches: { height: 38, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  engraving: { color: '#FFFFFF80', letterSpacing: 0.6, flexShrink: 1 },
  buttons: { flexDirection: 'row', gap: 2 },
  toggle: {
    width: 32,
    height: 32,
    borderRadius: 16,
    backgroundColor: '#FFFFFF24',
    alignItems: 'center',
    justifyContent: 'center',
  },
  on: { backgroundColor: YELLOW },
  veil: {
    position: 'absolute',
    inset: 0,
    backgroundColor: '#00000066',
    alignItems: 'center',
    justifyContent: 'center',
  },
  box: { width: '80%', maxWidth: 260, padding: 12, gap: 6, borderRadius: 12, backgroundColor: '#000000D1' },
  title: { color: '#FFFFFF', textAlign: 'center' },
  figure: { color: YELLOW, textAlign: 'center' },
  choice: { minHeight: 40, borderRadius: 10, alignItems: 'center', justifyContent: 'center' },
  choiceLabel: { color: '#000000' },
});
