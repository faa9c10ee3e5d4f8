/*
 * Joins the stored look, the pad and the run into one console. The pad state is held here: the
 * deck reports changes through onPad, useJumpRun reads the pad, and the state it returns feeds the
 * canvas, the interlude and the caption. The deck's START and the interlude's start button share
 * pressStart, while SELECT swaps the skin.
 */
import { StyleSheet, View } from 'react-native';
import { clamp } from '@/core/clamp';
import { Text } from '@/design/Text';
import { useArcadeCopy } from '../../ui';
import type { SoloGameProps } from '../host';
import { Interlude, Switches } from './Bezel';
import { Deck } from './Deck';
import { JumpRunCanvas } from './JumpRunCanvas';
import { storedLook, swapSkin } from './lookStore';
import { VIEW_H, VIEW_W } from './painter';
import { useJumpRun } from './useJumpRun';
import { usePad } from './usePad';

/**
 * The border takes its room from inside the screen's width, so the canvas is narrower by two of
 * these. The style below must use the same value.
 */
const EDGE = 2;
/** The console's own edges and the line below it. */
const AROUND_CONSOLE = 44;

/** The platformer in its handheld console: the screen above, the deck below. */
export function JumpRunGame(host: SoloGameProps) {
  const { width } = host;
  const { copy } = useArcadeCopy();
  const look = storedLook.use();
  const [pad, onPad] = usePad();
  const { state, time, pressStart, newRun } = useJumpRun(host, pad, look);

  // A host 700 high leaves 656, of which the screen's share is 54% and the deck's 46%.
  const height = clamp(host.height - AROUND_CONSOLE, 440, 780);
  // The screen is as wide as the host allows, unless its height would then exceed its share. At
  // 656 that share is about 354, less 44, so the picture may be about 310 high, and the view's
  // proportions turn this into a width.
  const screenWidth = Math.min(width - 16, ((0.54 * height - 44) * VIEW_W) / VIEW_H);

  return (
    <View style={[styles.console, { width }]}>
      <View style={styles.bezel}>
        <View style={{ width: screenWidth }}>
          <Switches look={look} />
          <View style={styles.screen}>
            <View accessible role="img" aria-label={copy('Zemb Run game screen', 'شاشة لعبة زمب رن')}>
              <JumpRunCanvas
                state={state}
                width={screenWidth - 2 * EDGE}
                skin={look.skin}
                scanlines={look.scanlines}
                time={time}
              />
            </View>
            {state.phase !== 'playing' && (
              <Interlude
                phase={state.phase}
                score={state.score}
                stars={state.lastStageStars}
                onStart={pressStart}
                onNewRun={newRun}
              />
            )}
          </View>
        </View>
      </View>
      <Deck
        width={width}
        height={0.46 * height}
        skin={look.skin}
        pad={pad}
        onPad={onPad}
        onSelect={swapSkin}
        onStart={pressStart}
      />
      <Text aria-live="polite" size={12} weight="bold" tone="quiet" style={styles.caption}>
        {`${state.worldCode} · ${copy(state.titleEn, state.titleAr)}`}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  console: { alignSelf: 'center', gap: 8 },
  bezel: {
    alignItems: 'center',
    paddingTop: 2,
    paddingBottom: 12,
    borderRadius: 22,
    borderWidth: 1,
    borderColor: '#FFFFFF1F',
    backgroundColor: '#121214',
  },
  screen: { borderWidth: EDGE, borderColor: '#000000B3', borderRadius: 4, overflow: 'hidden' },
  caption: { textAlign: 'center' },
});
