/*
 * Puts a gear into arcade headers that opens a dialog with the player's record, a link to the
 * rewards and one switch per setting. The record is computed from the stored progress on each
 * render, while the switches read and write the shared arcade settings directly. Only whether the
 * dialog is open is kept here.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { SwitchRow } from '@/design/forms/Switch';
import type { Pair } from '@/design/sentence';
import { Text } from '@/design/Text';
import { type ArcadeProgress, EMPTY, isEarned, medals, totals } from '../progress';
import {
  type ArcadeSettings,
  buzz,
  Card,
  Dialog,
  IconButton,
  Slanted,
  setSetting,
  useArcadeCopy,
  useSettings,
} from '../ui';
import { useProgress } from './useProgress';

/** In the order in which they are shown. */
const SWITCHES: Record<keyof ArcadeSettings, [title: Pair, detail: Pair]> = {
  haptics: [
    ['Vibration', 'الاهتزاز'],
    ['A short buzz on your turn, rolls and captures', 'اهتزاز خفيف على دورك والرمي والأكل'],
  ],
  sounds: [
    ['Arcade sounds', 'أصوات الأركيد'],
    ['Chimes, snaps and combo cues', 'أصوات ونغمات الألعاب والتنبيهات'],
  ],
  autoMove: [
    ['Auto-move equal pieces', 'تحريك تلقائي للقطع المتشابهة'],
    [
      'Zemb Dice: moves by itself when every choice is the same',
      'زمب دايس: يتحرك لحاله لو كل الخيارات متشابهة',
    ],
  ],
  keepAwake: [
    ['Keep screen awake', 'خلّ الشاشة شغالة'],
    ['No dimming during a live table', 'ما تطفي الشاشة أثناء الطاولة المباشرة'],
  ],
  reducedMotion: [
    ['Reduced motion', 'تقليل الحركة'],
    ['Calmer screens, still background', 'حركة أقل وخلفية ثابتة'],
  ],
};

function RecordTiles({ progress }: { progress: ArcadeProgress }) {
  const { copy } = useArcadeCopy();
  // The streak is the longest run of wins in any single game, not the current run and not the days
  // in a row.
  const { played, wins, bestStreak } = totals(progress);
  const all = medals(progress);
  // Medals read as earned out of all, such as 3/8. The labels also serve as React keys below, so
  // in either language no two tiles may have the same one.
  const tiles = [
    [copy('Played', 'لعبت'), played],
    [copy('Wins', 'فوز'), wins],
    [copy('Streak', 'السلسلة'), bestStreak],
    [copy('Medals', 'الميداليات'), `${all.filter(isEarned).length}/${all.length}`],
  ];
  return (
    <View style={styles.tiles}>
      {tiles.map(([label, value]) => (
        <Card key={label} style={styles.tile}>
          <Text size={16} weight="bold" tone="fg">
            {value}
          </Text>
          <Text
            numberOfLines={1}
            adjustsFontSizeToFit
            minimumFontScale={0.7}
            size={10}
            weight="semibold"
            tone="quiet"
          >
            {label}
          </Text>
        </Card>
      ))}
    </View>
  );
}

/** The gear in an arcade header: the player's record, the way to the rewards, and the arcade's switches. */
export function SettingsButton() {
  const router = useRouter();
  const { copy, pick } = useArcadeCopy();
  const settings = useSettings();
  // Empty until the record has been loaded; the dialog then shows zeros and 0/8 medals instead of
  // waiting.
  const [progress] = useProgress();
  const [open, setOpen] = useState(false);
  const title = copy('Arcade settings', 'إعدادات الأركيد');

  function openRewards() {
    // The screen under the rewards can stay mounted, and its dialog would still be open on the way
    // back.
    setOpen(false);
    // The rewards have this gear too, and need not stand twice in the history.
    router.navigate('/arcade/rewards');
  }

  // The dialog is mounted only while open. Its switches follow the key order of `SWITCHES`, whose
  // type demands an entry for every setting: a new setting doesn't compile until it has its texts
  // here.
  return (
    <>
      <IconButton icon="settings-sharp" label={title} onPress={() => setOpen(true)} />
      {open && (
        <Dialog title={title} close={() => setOpen(false)}>
          <RecordTiles progress={progress ?? EMPTY} />
          <Slanted
            label={copy('Medals and rewards', 'الميداليات والمكافآت')}
            icon="medal"
            onPress={openRewards}
          />
          {(Object.keys(SWITCHES) as (keyof ArcadeSettings)[]).map((setting) => (
            <SwitchRow
              key={setting}
              size={14}
              weight="bold"
              label={pick(SWITCHES[setting][0])}
              detail={pick(SWITCHES[setting][1])}
              value={settings[setting]}
              onChange={(value) => {
                // The change goes in before the buzz. The other way round, a buzz that consults
                // the vibration setting would still meet the old value.
                setSetting(setting, value);
                buzz();
              }}
            />
          ))}
        </Dialog>
      )}
    </>
  );
}

/**
 * Four tiles share the row equally. Their narrow side padding leaves room for the label, which may
 * shrink to 0.7 of its size before it is cut.
 */
const styles = StyleSheet.create({
  tiles: { flexDirection: 'row', gap: 8 },
  tile: { flex: 1, alignItems: 'center', gap: 0, paddingVertical: 10, paddingHorizontal: 2 },
});
