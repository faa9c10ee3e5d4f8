import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { usePlayback } from '@/core/audio/playback';
import { useLatest } from '@/core/latest';
import { Action } from '@/design/controls/Action';
import { Icon } from '@/design/controls/Icon';
import { Notice } from '@/design/controls/Notice';
import { type CopyChooser, useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { keepAwake } from '@/platform/system/keepAwake';
import { TapSubject } from '@/platform/touch/secondTap';
import { createVoiceSession, type UnusedTake, type VoiceState, type VoiceTake } from './voiceSession';

const PLAYBACK_ID = 'voice-take';

export interface VoiceRecorderProps {
  onRecorded(uri: string, durationMs: number): void;
  /** The longest recording, in seconds. */
  limit?: number;
  /** An earlier take to begin with. */
  initial?: VoiceTake | null;
  /** The take that the host has, when it stays open with it. */
  used?: string;
  /** Told what closing the recorder would lose. */
  onUnused?(unused: UnusedTake): void;
}

function actionOf({ seconds, take, busy }: VoiceState, copy: CopyChooser['copy']): string {
  if (seconds !== null) return 'Stop recording';
  // The first time, a browser on a slow line needs half a minute for what makes the recording ready.
  if (busy) return copy('One moment…', 'لحظة…');
  return take ? 'Record again' : 'Record';
}

function statusOf({ seconds, take }: VoiceState, limit: number): string {
  if (seconds !== null) return `Recording · ${seconds}s`;
  return take ? `${Math.round(take.durationMs / 1000)} seconds` : `Record up to ${limit} seconds.`;
}

/** Records one take, plays it back and hands it to its host. */
export function VoiceRecorder(props: VoiceRecorderProps) {
  const { onRecorded, limit = 30, initial = null, used } = props;
  const theme = useZuiTheme();
  const { copy } = useCopy();
  const playback = usePlayback(PLAYBACK_ID);
  const silence = useLatest(() => playback.stop());
  const [session] = useState(() => createVoiceSession(initial, silence));
  useEffect(() => session.open(), [session]);
  const state = session.store.use();
  const { take, message, busy } = state;
  const recording = state.seconds !== null;
  // A screen that goes off would end the recording in the middle of a sentence.
  useEffect(() => (recording ? keepAwake() : undefined), [recording]);
  const isUsed = take?.uri === used;
  const tellUnused = useLatest((lost: UnusedTake) => props.onUnused?.(lost));
  const unused = recording ? 'running' : isUsed ? null : take;
  useEffect(() => {
    tellUnused(unused);
    return () => tellUnused(null);
  }, [tellUnused, unused]);

  function hand({ uri, durationMs }: VoiceTake) {
    silence();
    onRecorded(uri, durationMs);
  }

  const action = actionOf(state, copy);
  const buttons = (
    <View style={styles.column}>
      {!!message && <Notice message={message} />}
      <View>
        <View style={[styles.disc, { backgroundColor: theme.alpha('accent', recording ? 1 : 0.12) }]}>
          <Icon
            name={playback.playing ? 'volume-high' : 'mic'}
            size={30}
            color={theme.token(recording ? 'on-accent' : 'accent-ink')}
          />
        </View>
        {/* Each second that is read aloud would be heard in the recording. */}
        <Notice message={statusOf(state, limit)} isSilent={recording} />
        {take && used && (
          <View style={styles.used}>
            {isUsed && <Icon name="checkmark-circle" size={18} color={theme.token('accent-ink')} />}
            <Text size={14} tone="fg">
              {isUsed
                ? copy('This recording is in your post.', 'صار التسجيل في ثوتك.')
                : copy('Your post still has the earlier recording.', 'ثوتك لسا فيه التسجيل السابق.')}
            </Text>
          </View>
        )}
        <Action
          label={action}
          disabled={busy}
          onPress={() => (recording ? session.stop() : session.start(limit))}
        />
      </View>
      {take && (
        <>
          <Action
            quiet
            label="Preview"
            disabled={busy}
            onPress={() => playback.toggle(PLAYBACK_ID, take.uri)}
          />
          <Action label="Use recording" quiet={isUsed} selected={isUsed} onPress={() => hand(take)} />
        </>
      )}
    </View>
  );
  // At the limit a recording ends by itself, and "Stop" turns into what would replace it.
  return <TapSubject value={action}>{buttons}</TapSubject>;
}

const styles = StyleSheet.create({
  column: { gap: 10 },
  used: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 6, marginBottom: 10 },
  disc: {
    alignSelf: 'center',
    width: 64,
    height: 64,
    marginBottom: -10,
    borderRadius: 32,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
