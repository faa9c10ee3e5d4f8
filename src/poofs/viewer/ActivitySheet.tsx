/*
 * Loads the activity of one Poof and lays it out in a sheet as up to three lists: reply threads,
 * viewers and screen captures. The address asked is built from the Poof's id, and the answer
 * reaches `Sections` through `Loaded`. Only the rows of reply threads can be pressed; a press
 * hands the thread's viewer id and name to the opener, which decides what to show next. Nothing is
 * kept in state here, so the sheet can be mounted and dropped freely.
 */
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useRemote } from '@/core/data/remote';
import { mediaUrl } from '@/core/mediaUrls';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { Icon } from '@/design/controls/Icon';
import { Notice } from '@/design/controls/Notice';
import { ZuiSheet } from '@/design/controls/Sheet';
import { useCopy } from '@/design/copy';
import { Loaded } from '@/design/states/Loaded';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import type { BoofActivity } from '../boof';
import { activityPath } from '../boofCalls';
import { AMBER } from './ViewerFooter';

interface ActivitySheetProps {
  boofId: string;
  /**
   * The id names the viewer's side of the thread; in the viewer modal the name becomes the title
   * of the thread sheet.
   */
  onThread(threadViewerId: string, name: string): void;
  onClose(): void;
}

/** Who replied to an own Poof, who looked, and who captured it. */
export function ActivitySheet({ boofId, onThread, onClose }: ActivitySheetProps) {
  const { copy } = useCopy();
  const remote = useRemote<BoofActivity>(activityPath(boofId));
  return (
    <ZuiSheet visible title={copy('Poof activity', 'نشاط البوف')} onDismiss={onClose}>
      <ScrollView style={styles.body} contentContainerStyle={styles.sections}>
        <Loaded remote={remote} kind="inline">
          {(activity) => <Sections activity={activity} onThread={onThread} />}
        </Loaded>
      </ScrollView>
    </ZuiSheet>
  );
}

/**
 * Each row takes its id out for the key and spreads the rest into `Person`. Captures are keyed by
 * user and kind together, as one person may have made both a screenshot and a recording.
 */
function Sections({ activity, onThread }: { activity: BoofActivity } & Pick<ActivitySheetProps, 'onThread'>) {
  const { copy, line } = useCopy();
  const theme = useZuiTheme();
  const { replyThreads, viewers, captures } = activity;
  const kinds = { screenshot: copy('screenshot', 'لقطة شاشة'), recording: copy('recording', 'تسجيل شاشة') };
  // Each `Section` hides itself when empty, so three empty lists would leave a blank sheet without
  // this notice. With 0 threads, 2 viewers and 0 captures the sum is 2, and only "Viewed by"
  // appears.
  if (replyThreads.length + viewers.length + captures.length === 0) {
    return <Notice message={copy('No activity yet.', 'لا يوجد نشاط بعد.')} />;
  }
  return (
    <>
      <Section title={copy('Reply threads', 'الردود')}>
        {replyThreads.map(({ threadViewerId, ...thread }) => (
          <Tap key={threadViewerId} role="button" onPress={() => onThread(threadViewerId, thread.name)}>
            <Person {...thread}>
              <Icon name="chevron-forward" size={16} color={theme.token('fg3')} />
            </Person>
          </Tap>
        ))}
      </Section>
      <Section title={copy('Viewed by', 'شاهدها')}>
        {viewers.map(({ userId, ...viewer }) => (
          <Person key={userId} {...viewer} />
        ))}
      </Section>
      <Section title={copy('Screen captures', 'لقطات الشاشة')} color={AMBER}>
        {captures.map(({ userId, name, kind }) => (
          <Text key={`${userId} ${kind}`} size={15} tone="fg" style={styles.line}>
            {line('{name} · {kind}', { name, kind: kinds[kind] })}
          </Text>
        ))}
      </Section>
    </>
  );
}

/**
 * Takes an array on purpose: a mapped empty list has length 0, and its heading then goes with it.
 */
function Section({ title, color, children }: { title: string; color?: string; children: ReactNode[] }) {
  if (children.length === 0) return null;
  return (
    <View>
      <Text
        role="heading"
        size={13}
        weight="semibold"
        tone="quiet"
        style={[styles.line, !!color && { color }]}
      >
        {title}
      </Text>
      {children}
    </View>
  );
}

interface PersonProps {
  name: string;
  avatarUrl: string | null;
  /**
   * Viewers come without one; missing or empty, it leaves the second line out.
   */
  lastText?: string;
  /**
   * Stands at the far end of the row, since the names take up the width that remains; threads put
   * their chevron here.
   */
  children?: ReactNode;
}

const Person = ({ name, avatarUrl, lastText, children }: PersonProps) => (
  <View style={styles.person}>
    <ZuiAvatar silent name={name} imageUri={mediaUrl(avatarUrl)} metrics={{ size: 36 }} />
    <View style={styles.names}>
      <Text numberOfLines={1} size={15} weight="semibold" tone="fg" style={styles.left}>
        {name}
      </Text>
      {!!lastText && (
        <Text numberOfLines={1} size={13} tone="quiet" style={styles.left}>
          {lastText}
        </Text>
      )}
    </View>
    {children}
  </View>
);

const styles = StyleSheet.create({
  body: { maxHeight: 420 },
  sections: { gap: 12 },
  line: { paddingVertical: 4, textAlign: 'left' },
  person: { minHeight: 50, flexDirection: 'row', alignItems: 'center', gap: 12 },
  names: { flex: 1 },
  left: { textAlign: 'left' },
});
