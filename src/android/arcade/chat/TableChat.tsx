/*
 * Lays the chat of a table over the whole screen: a title that follows the game, tabs, the
 * messages and a field to write in. useTableChat holds the channel, the messages, the draft and
 * the sending; this code decides what is visible and when the chat must shut. On every channel but
 * town it guards the window, and closes when the reader leaves the app or the night ends. The name
 * above the field and the field's key follow the current hearer, so a change of readers is seen at
 * once.
 */
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { useLatest } from '@/core/latest';
import { useWhenLeft } from '@/core/time/whileShown';
import { Cover } from '@/design/controls/Cover';
import { Field } from '@/design/controls/Field';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { useGuard } from '@/platform/window/guard';
import { boothGuest, evilMayTalk, whisperPartner } from '../social/channels';
import { phaseTitle, townAt } from '../social/phases';
import { type ArcadeRoom, isNight, seatName, type TableChatChannel } from '../table/room';
import { Banner, Choices, Countdown, IconButton, useArcadeCopy } from '../ui';
import { QUICK_REACTIONS, TABLE_CHAT_CHANNELS } from './channels';
import { Messages } from './Messages';
import { Saying } from './Saying';
import { useTableChat } from './useTableChat';

interface TableChatProps {
  table: ArcadeRoom;
  /**
   * The tab that the caller holds. What is drawn goes by chat.channel, which useTableChat gives
   * back.
   */
  tab: TableChatChannel;
  chooseTab(tab: TableChatChannel): void;
  close(): void;
}

/** The talk at one online table, over the whole screen. Only what waits in its field outlives one opening. */
export function TableChat({ table, tab, chooseTab, close }: TableChatProps) {
  const { ar, copy, pick } = useArcadeCopy();
  const { token } = useZuiTheme();
  const chat = useTableChat(table, tab, chooseTab);
  // Everything but town counts as private: whisper, storyteller and evil.
  const isPrivate = chat.channel !== 'town';
  // Both change while the chat lies open: anybody may begin the next whisper.
  const hearers = { whisper: whisperPartner(table), storyteller: boothGuest(table), town: null, evil: null };
  // A seat number, or null when there is no single hearer. Seat 0 is a real hearer, so test
  // against null and not for truth.
  const hearer = hearers[chat.channel];
  // On another tab its writer would write to the wrong readers. The Storyteller's phone shows every secret anyway.
  const hide = useLatest(() => {
    // Read when it is called, not when it was set up: on the town channel it does nothing, and
    // seat -1 is exempt.
    if (isPrivate && table.mySeat !== -1) close();
  });
  // Whoever comes back to the phone does so in front of others, and from in here nobody sees the day break.
  useWhenLeft(hide);
  const asleep = isNight(table.game, table.state.phase);
  // Hide is returned as the cleanup, not called: it runs when asleep turns false, at daybreak, and
  // not at nightfall. It relies on hide staying the same function between renders, as a new one
  // would run the cleanup in the middle of the night. Unmounting at night runs it too, so close
  // may be called a second time.
  useEffect(() => (asleep ? hide : undefined), [asleep, hide]);
  // Follows the channel: going back to the town tab lifts the guard while the chat stays open.
  useGuard(isPrivate);

  function silence(): string {
    // Outside the evil channel, the call to say hi is left out where greeting the table is
    // impossible: in private, or for somebody who may only read.
    if (chat.channel !== 'evil') {
      return isPrivate || chat.onlyReads
        ? copy('No messages yet.', 'ما فيه رسايل.')
        : copy('No messages yet. Say hi to the table.', 'ما فيه رسايل. سلّم على الطاولة.');
    }
    // An evil channel can be on view without its players being allowed to talk; the empty list
    // then has to say why.
    return evilMayTalk(table)
      ? copy('Only the Mafia read and write here.', 'الأشرار بس يقرون ويكتبون هنا.')
      : copy(
          'In a town this small, the evil players do not know each other.',
          'في بلدة بهذا الصغر، الأشرار ما يعرفون بعض.',
        );
  }

  // Tabs need at least two channels. A reader without a seat gets quick reactions, which post at
  // once and leave the draft alone. The field is there only while chat.isOpen, and a notice
  // explains its absence to those who only read.
  return (
    <Cover
      form="full"
      entrance="slide"
      label={copy('Table chat', 'سوالف الطاولة')}
      onClose={close}
      style={{ backgroundColor: token('bg') }}
    >
      <View style={styles.bar}>
        <IconButton icon="close" label={copy('Close', 'إغلاق')} onPress={close} />
        <Title table={table} />
      </View>
      {!!chat.banner && <Banner text={chat.banner} />}
      {chat.channels.length > 1 && (
        <View style={styles.tabs}>
          <Choices
            options={chat.channels.map((channel) => [channel, pick(TABLE_CHAT_CHANNELS[channel])] as const)}
            value={chat.channel}
            onChange={chat.chooseTab}
          />
        </View>
      )}
      <Messages messages={chat.messages} mySeat={table.mySeat} whenEmpty={silence()} report={chat.report} />
      {table.mySeat === null && (
        <View style={styles.reactions}>
          {QUICK_REACTIONS.map((text) => (
            <Saying
              key={text}
              text={text}
              size={14}
              disabled={chat.busy}
              say={chat.post}
              style={styles.reaction}
            />
          ))}
        </View>
      )}
      {hearer !== null && (
        <Text size={13} weight="semibold" tone="fg" style={styles.hearer}>
          {copy('To {name}', 'إلى {name}', { name: seatName(table, hearer) })}
        </Text>
      )}
      {chat.onlyReads && (
        <Text size={13} weight="semibold" tone="quiet" style={styles.onlyReads}>
          {copy(
            'You are out, so you can only read until the match ends.',
            'طلعت من اللعبة، فتقدر تقرأ بس لين تخلص المباراة.',
          )}
        </Text>
      )}
      {chat.isOpen && (
        <View style={styles.bar}>
          <Field
            // Whoever types on as a whisper ends, or the Storyteller leaves, would tell others the rest: with its readers the
            // field lets go of the keyboard.
            key={`${chat.channel} ${hearer}`}
            value={chat.draft}
            onChangeText={chat.type}
            onSubmitEditing={chat.send}
            submitBehavior="submit"
            blurOnSubmit={false}
            returnKeyType="send"
            maxLength={500}
            aria-label={copy('Message', 'رسالة')}
            placeholder={
              chat.isSending
                ? copy('Sending…', 'جاري الإرسال…')
                : isPrivate
                  ? copy('Message', 'رسالة')
                  : copy('Message the table', 'اكتب للطاولة')
            }
            style={[styles.input, { textAlign: ar ? 'right' : 'left' }]}
          />
          <IconButton
            icon="send"
            label={copy('Send', 'أرسل')}
            tint={token('accent-ink')}
            onPress={chat.send}
          />
        </View>
      )}
    </Cover>
  );
}

/** The chat lies over the board, where nobody would see that the vote or their own turn has begun. */
function Title({ table }: { table: ArcadeRoom }) {
  // Picks the title and clock by what is most pressing: the phase of a social game, then the
  // reader's own turn, then the plain name of the chat without a clock.
  const { copy, pick } = useArcadeCopy();
  let title = copy('Table chat', 'سوالف الطاولة');
  let deadline: number | null | undefined;
  const town = townAt(table);
  // Comes before the turn, so where there is a town its phase is shown even if isMyTurn is set.
  if (town) {
    title = phaseTitle(town, pick);
    deadline = town.phaseDeadlineAt;
  } else if (table.isMyTurn) {
    title = copy('Your turn', 'دورك');
    // The room's own deadline wins; the one in the game's state is used if the room has none. With
    // neither, no clock is drawn.
    deadline = table.turnDeadlineAt ?? table.state.turnDeadlineAt;
  }
  // The heading is a live region, so a new phase or turn is read out once, while the countdown
  // beside it stays silent.
  return (
    <View style={styles.title}>
      <Text role="heading" aria-live="polite" size={17} weight="bold" tone="fg">
        {title}
      </Text>
      {!!deadline && <Countdown silent deadline={deadline} size={14} />}
    </View>
  );
}

/**
 * minWidth 0 lets the field shrink beside the send button, and the title's flex takes the room
 * that the close button leaves.
 */
const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 16, paddingVertical: 10 },
  title: {
    flex: 1,
    marginRight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
  },
  tabs: { paddingHorizontal: 16, paddingBottom: 4 },
  reactions: { flexDirection: 'row', justifyContent: 'center', gap: 6 },
  hearer: { paddingHorizontal: 16, paddingTop: 8 },
  onlyReads: { padding: 16, textAlign: 'center' },
  reaction: { minHeight: 36, borderRadius: 18, paddingHorizontal: 12 },
  input: { flex: 1, minWidth: 0 },
});
