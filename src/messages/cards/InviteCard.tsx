/*
 * Draws an arcade invitation that follows the state of its table. `useRoom` asks the server for
 * the room, `inviteOf` turns the answer into words, dots and flags, and the component lays these
 * out. Before an answer comes, `room` is undefined and the card shows its general wording, yet it
 * can already be tapped. A closed table disables the tap and fades the card.
 */
import { router } from 'expo-router';
import { useCallback, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { seatColor } from '@/android/arcade/kit/colors';
import { roomPath } from '@/android/arcade/table/room';
import { request } from '@/core/api';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { dotted } from '@/core/dotted';
import { hasStatus } from '@/core/failure';
import { useCalls } from '@/core/wanted';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { useLeastWidth } from '../rows/useLeastWidth';
import { type InvitedRoom, inviteOf } from './invite';

/**
 * Asks when the card comes, and again when its reader is back, often from that very table. Any failure but "not
 * found" is left to the table's own screen.
 */
function useRoom(roomId: string): { room?: InvitedRoom; gone?: boolean } {
  // The id is kept with the answer so that an answer about one room is never drawn for another. An
  // entry with neither `room` nor `gone` means that nothing can be told of the table.
  const [known, setKnown] = useState<{ roomId: string; room?: InvitedRoom; gone?: boolean }>();
  const calls = useCalls();
  const ask = useCallback(() => {
    // Begun before the request, so that `wanted` can tell on arrival whether this call still
    // counts; both outcomes ask it before they touch the state.
    const wanted = calls.begin();
    request<{ room: InvitedRoom }>(roomPath(roomId)).then(
      ({ room }) => wanted() && setKnown({ roomId, room }),
      (failure) => {
        if (!wanted()) return;
        // Failures other than these two leave `known` as it was: after a lost connection the card
        // goes on showing the room it had.
        if (hasStatus(failure, 404)) setKnown({ roomId, gone: true });
        // Its match has begun without the reader, who may no longer join it.
        else if (hasStatus(failure, 403)) setKnown({ roomId });
      },
    );
  }, [roomId, calls]);
  // `ask` changes with `roomId`, so a card that is handed another room asks again at once.
  useEffect(ask, [ask]);
  useRefreshWhenShown(ask);
  // After a change of `roomId` the old entry is still in the state for a while. The comparison
  // hides it, and the card falls back to its general wording until the new answer is in.
  return known?.roomId === roomId ? known : {};
}

/** An invitation to an arcade table: its game, how it stands, and what the reader can do there. */
export function InviteCard({ roomId }: { roomId: string }) {
  const { token } = useZuiTheme();
  const width = useLeastWidth(240);
  const chooser = useCopy();
  const { room, gone = false } = useRoom(roomId);
  // `closed` covers a table that was not found as well as a canceled one. `action` is null then,
  // which leaves the last word of the second row out.
  const { closed, game, status, highlighted, dots, line, action } = inviteOf(room, gone, chooser);
  const title = chooser.copy('Zemb Arcade', 'أركيد زمب');
  return (
    <Tap
      role="button"
      label={`${title} ${game}, ${status}`}
      disabled={closed}
      onPress={() => router.push({ pathname: '/arcade/table/[id]', params: { id: roomId } })}
      style={[
        styles.card,
        width,
        { backgroundColor: token('bg2'), borderColor: token(closed ? 'border' : 'accent-ink') },
        closed && styles.closed,
      ]}
    >
      <View style={styles.line}>
        <View style={styles.rest}>
          <Text
            numberOfLines={1}
            adjustsFontSizeToFit
            minimumFontScale={0.7}
            size={12}
            weight="bold"
            tone="fg"
          >
            {dotted(title, game)}
          </Text>
        </View>
        <View style={[styles.chip, { backgroundColor: token(highlighted ? 'accent' : 'bg3') }]}>
          <Text size={11} weight="bold" tone={highlighted ? 'on-accent' : 'quiet'}>
            {status}
          </Text>
        </View>
      </View>
      <View style={styles.line}>
        {dots.length > 0 && (
          <View style={styles.dots}>
            {dots.map((taken, place) => (
              <View
                key={place}
                style={[styles.dot, { backgroundColor: taken ? seatColor(place) : token('border') }]}
              />
            ))}
          </View>
        )}
        <View style={styles.rest}>
          <Text numberOfLines={1} size={12} weight="semibold" tone="quiet">
            {line}
          </Text>
        </View>
        {action && (
          <Text size={13} weight="bold" tone="accent">
            {action}
          </Text>
        )}
      </View>
    </Tap>
  );
}

/**
 * `line` may wrap, so a long status or action moves to a row of its own where the card is narrow.
 * `rest` both grows and shrinks: it fills the row, but gives way before its neighbours are pushed
 * out.
 */
const styles = StyleSheet.create({
  card: { borderRadius: 16, borderWidth: 1, padding: 12, gap: 8 },
  closed: { opacity: 0.72 },
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  rest: { flexGrow: 1, flexShrink: 1, flexDirection: 'row' },
  chip: { paddingHorizontal: 8, paddingVertical: 2, borderRadius: 12 },
  dots: { flexDirection: 'row', gap: 3 },
  dot: { width: 9, height: 9, borderRadius: 4.5 },
});
