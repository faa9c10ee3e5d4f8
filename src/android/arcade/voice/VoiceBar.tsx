/*
 * Shows a player where they stand with a table's voice and lets them join, leave and mute. The
 * status decides which actions exist; the bar draws those as buttons around one line of text that
 * puts the state into words. The same actions serve a menu, so labels and handlers are made apart
 * from the buttons. In team mode a connected player also gets the choice between team and whole
 * table.
 */
import { StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { TapSubject } from '@/platform/touch/secondTap';
import { type ArcadeRoom, isNight } from '../table/room';
import { Card, Choices, IconButton, useArcadeCopy } from '../ui';
import type { TableVoice } from './voiceStore';

/** What can be done with the voice right now: as buttons here, as entries in the menu of a full-screen board. */
export function useVoiceActions({ status, micOn, join, leave, toggleMic }: TableVoice) {
  const { copy } = useArcadeCopy();
  // While connecting, the door still says Join and runs join, which starts afresh only if the
  // microphone question is still open. The microphone entry is absent until the status is on, so
  // callers must check for it.
  if (status !== 'on') return { door: { label: copy('Join voice', 'ادخل الصوت'), run: join } };
  return {
    door: { label: copy('Leave voice', 'اطلع من الصوت'), run: leave },
    microphone: { label: micOn ? copy('Mute', 'اكتم') : copy('Unmute', 'فك الكتم'), run: toggleMic },
  };
}

export function VoiceBar({ voice, table }: { voice: TableVoice; table: ArcadeRoom }) {
  const { copy } = useArcadeCopy();
  const { token } = useZuiTheme();
  const { door, microphone } = useVoiceActions(voice);
  const { status, micOn, speaking, error } = voice;
  // A table without voice data gives undefined for all three, which reads as neither muted nor
  // confined to listening.
  const { voiceModMuted, onlyListens, hushed } = table.voice ?? {};

  // The first match wins, so the order matters: a player who is out and also muted by a moderator
  // reads only that they can listen. An error takes the place of this whole line.
  function line(): string {
    if (status === 'off') return copy('Table voice', 'صوت الطاولة');
    if (status === 'connecting') return copy('Connecting…', 'جاري الاتصال…');
    if (onlyListens) return copy('You are out, so you can only listen.', 'طلعت من اللعبة، فتقدر تسمع بس.');
    if (voiceModMuted) return copy('Muted by moderation', 'المشرفين كتموك');
    if (hushed) return copy('Unmute for the town to hear you', 'فك الكتم عشان تسمعك البلدة');
    // An open microphone also hears fingers and keys: by night it would name who has something to do.
    const named = isNight(table.game, table.state.phase) ? [] : speaking;
    // An empty list joins to an empty string, so silence, and every night, reads as Connected.
    return named.join('، ') || copy('Connected', 'متصل');
  }

  return (
    <Card style={styles.card}>
      <View style={styles.row}>
        {/* Connecting takes a while, and people tap on until they are in: they would be out again. */}
        <TapSubject value={String(status === 'on')}>
          <IconButton
            icon={status === 'on' ? 'exit-outline' : 'headset'}
            label={door.label}
            onPress={door.run}
          />
        </TapSubject>
        <Text
          testID="voice-status"
          numberOfLines={2}
          size={13}
          weight="semibold"
          tone={error ? 'accent' : 'quiet'}
          style={styles.line}
        >
          {error ?? line()}
        </Text>
        {microphone && !onlyListens && (
          <IconButton
            icon={micOn ? 'mic' : 'mic-off'}
            tint={micOn ? undefined : token('accent-ink')}
            label={microphone.label}
            onPress={microphone.run}
          />
        )}
      </View>
      {status === 'on' && table.teamMode && (
        <Choices
          options={[
            ['team', copy('Team only', 'فريقك بس')],
            ['all', copy('Whole table', 'كل الطاولة')],
          ]}
          value={table.voice?.myMode ?? 'all'}
          onChange={voice.setMode}
        />
      )}
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { padding: 6, gap: 6 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  line: { flex: 1, textAlign: 'left' },
});
