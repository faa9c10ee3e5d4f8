/*
 * Draws the controls of whoever runs the match and turns each tap into a `WaterTowerMove` handed
 * to `play`. No match state is kept here: selected chips, approvals and reminders are read from
 * `state`, so they change when a new view arrives, not on the tap. Which player's reminders are
 * open belongs to the parent, through `tokenSeat` and `closeTokens`. Only a night item holds
 * something of its own, its dialog and the draft of its override.
 */
import { useIsFocused } from 'expo-router';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Field } from '@/design/controls/Field';
import { withoutMarks } from '@/design/sentence';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { TapSubject } from '@/platform/touch/secondTap';
import { useGuard } from '@/platform/window/guard';
import type { Seat } from '../../seats';
import { type ArcadeRoom, eventLine, seatName } from '../../table/room';
import { Caption, Card, Dialog, Slanted, useArcadeCopy } from '../../ui';
import type { WaterTowerMove } from '../waterTower';
import type { WaterTowerNightItemView, WaterTowerView } from '../waterTowerView';
import { Chip, Chips } from './Chips';
import { TimeOfDay } from './cards';
import { REMINDER_TOKENS } from './towerTurn';
import { GOOD, listOf } from './town';

/**
 * The part that goes on unchanged to each night item. While `busy` is true no button that sends a
 * move can be pressed.
 */
interface ConsoleProps {
  table: ArcadeRoom;
  busy: boolean;
  play(move: WaterTowerMove): void;
}

interface StorytellerProps extends ConsoleProps {
  state: WaterTowerView;
  /** The player whose reminders are open. */
  tokenSeat: Seat | null;
  /**
   * Must bring `tokenSeat` back to null, for the dialog stays up as long as a seat is set.
   */
  closeTokens(): void;
}

/** The console of the person who runs a Water Tower match. */
export function Storyteller({ state, tokenSeat, closeTokens, ...desk }: StorytellerProps) {
  // `desk` stays whole as well, since each `NightItem` gets it by spreading.
  const { table, busy, play } = desk;
  const { copy, pick } = useArcadeCopy();
  // Every role stands above. What opens over this screen may be captured as ever.
  useGuard(useIsFocused());
  // Stands below the hooks, as React needs the same ones in each render. An empty queue is still
  // truthy, so the console shows without items; only a missing one hides it.
  if (!state.grimoireQueue) return null;
  // Decides three things: whether "Break dawn" is there, whether "Next phase" steps back to the
  // quiet style beside it, and whether the queue is listed at all.
  const reviewing = state.phase === 'night_review';
  // Falls back to an empty list when no seat is open or the grimoire has no entry for it. The
  // dialog sends the opposite of what stands here: with a token in the list its chip is selected,
  // and a tap sends `enabled: false`.
  const tokens = state.grimoire?.find(({ seatIndex }) => seatIndex === tokenSeat)?.tokens ?? [];

  // In the booth a null `stBoothSeat` selects the town, and a seat number selects that player. A
  // tap on a player sends `enabled: true` even if they are selected already; the way out is the
  // town's chip.
  return (
    <Card>
      <View>
        <Text size={15} weight="bold" tone="fg">
          {copy('Storyteller', 'الراوي')}
        </Text>
        <Text size={12} tone="quiet">
          {copy('Tap a player above for their reminders.', 'اضغط على لاعب فوق عشان تذكيراته.')}
        </Text>
      </View>
      {reviewing && (
        <Slanted
          icon="flash"
          label={copy('Break dawn', 'طلّع الفجر')}
          disabled={busy}
          onPress={() => play({ action: 'break_dawn' })}
        />
      )}
      <Slanted
        quiet={reviewing}
        icon="play-skip-forward"
        label={copy('Next phase', 'المرحلة الجاية')}
        disabled={busy}
        onPress={() => play({ action: 'advance_phase' })}
      />
      <Caption text={copy('Night voice booth', 'غرفة الصوت بالليل')} />
      <ScrollView horizontal contentContainerStyle={styles.booth}>
        <Chip
          label={copy('Town', 'البلدة')}
          selected={state.stBoothSeat === null}
          disabled={busy}
          onPress={() => play({ action: 'st_voice_booth', enabled: false })}
        />
        {state.players.map(({ seatIndex }) => (
          <Chip
            key={seatIndex}
            label={seatName(table, seatIndex)}
            selected={state.stBoothSeat === seatIndex}
            disabled={busy}
            onPress={() => play({ action: 'st_voice_booth', targetSeat: seatIndex, enabled: true })}
          />
        ))}
      </ScrollView>
      {reviewing &&
        state.grimoireQueue.map((item) => (
          <TapSubject key={item.id} value={item.id}>
            <NightItem item={item} {...desk} />
          </TapSubject>
        ))}
      {tokenSeat !== null && (
        <Dialog
          title={copy('Reminders · {name}', 'تذكيرات · {name}', {
            name: seatName(table, tokenSeat),
          })}
          close={closeTokens}
        >
          <Chips>
            {[...REMINDER_TOKENS].map(([token, label]) => (
              <Chip
                key={token}
                label={pick(label)}
                selected={tokens.includes(token)}
                disabled={busy}
                onPress={() =>
                  play({
                    action: 'set_reminder_token',
                    targetSeat: tokenSeat,
                    token,
                    enabled: !tokens.includes(token),
                  })
                }
              />
            ))}
          </Chips>
        </Dialog>
      )}
    </Card>
  );
}

/** What one player is about to learn, to approve or to replace. */
function NightItem({ item, table, busy, play }: ConsoleProps & { item: WaterTowerNightItemView }) {
  const { copy, line, pick } = useArcadeCopy();
  const { token } = useZuiTheme();
  // Worked out in each render, so it follows the language. The draft below takes it only as its
  // first value: a suggestion that changes later shows in the item but leaves the draft as it was.
  const suggested = pick(eventLine(item.suggestedResolution));
  // Kept apart from the draft, so that closing the dialog only flips this and the words are there
  // when it opens again.
  const [writing, setWriting] = useState(false);
  /** The override. It stays through the night: the dialog may close by a slip, or the line break. */
  const [text, setText] = useState(withoutMarks(suggested));
  // Names for the seats the player picked. With none the "Chose" line is left out.
  const chosen = item.playerChoiceSeats.map((seat) => seatName(table, seat));

  // An override is shown in place of the suggestion, while the dialog goes on quoting the
  // suggestion. "Approve" gives way to a plain mark once approved.
  return (
    <View style={[styles.item, { borderColor: token('border') }]}>
      <Text size={14} weight="bold" tone="fg">
        {line('{role} · {name}', { role: item.roleName, name: seatName(table, item.seatIndex) })}
      </Text>
      {chosen.length > 0 && (
        <Text size={12} tone="quiet">
          {copy('Chose: {names}', 'اختار: {names}', { names: listOf(chosen) })}
        </Text>
      )}
      <Text size={13} tone="fg">
        {item.overrideText ?? suggested}
      </Text>
      <Chips>
        {item.approved ? (
          <Text size={13} weight="bold" style={styles.approved}>
            {copy('Approved', 'معتمد')}
          </Text>
        ) : (
          <Chip
            main
            label={copy('Approve', 'اعتمد')}
            disabled={busy}
            onPress={() => play({ action: 'approve_night_item', itemId: item.id })}
          />
        )}
        {/* Also after a slip. Of a poisoning or a killing the player learns nothing, whatever is written. */}
        {item.suggestedResolution.kind === 'info' && (
          <Chip label={copy('Override', 'غيّر')} disabled={busy} onPress={() => setWriting(true)} />
        )}
      </Chips>
      {writing && (
        <Dialog
          title={copy('Override night info', 'غيّر معلومة الليل')}
          close={() => setWriting(false)}
          footer={<TimeOfDay table={table} />}
        >
          <Text size={12} tone="quiet">
            {suggested}
          </Text>
          <Field
            multiline
            maxLength={500}
            value={text}
            onChangeText={setText}
            aria-label={copy('What this player learns', 'وش يعرف هذا اللاعب')}
            style={styles.input}
          />
          <Slanted
            icon="send"
            label={copy('Send override', 'أرسل التغيير')}
            disabled={busy || !text.trim()}
            onPress={() => {
              // Trimmed here as in the button's `disabled` test, so a draft of mere spaces cannot
              // be sent.
              play({ action: 'override_night_item', itemId: item.id, text: text.trim() });
              // Closes without waiting for an answer. The draft is not cleared, so if the move
              // fails the same words can be sent again.
              setWriting(false);
            }}
          />
        </Dialog>
      )}
    </View>
  );
}

/**
 * `textAlignVertical` makes the writing start at the top of the tall box; Android centres it
 * otherwise.
 */
const styles = StyleSheet.create({
  booth: { gap: 6 },
  approved: { color: GOOD, paddingHorizontal: 12, lineHeight: 36 },
  item: { gap: 6, paddingTop: 12, borderTopWidth: 1 },
  input: { minHeight: 96, textAlignVertical: 'top' },
});
