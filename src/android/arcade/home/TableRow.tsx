/*
 * Draws one open table as a row: a tap on its body opens the table, and a button beside it, shown
 * only if room.canDelete, gives the table up through the server. The row never changes the list
 * itself. It reports a successful removal through removed and a failed one through fail, and the
 * owner acts on both. Host, state and invitation are worded by openTables, so the row only lays
 * them out.
 */
import { StyleSheet, View } from 'react-native';
import { useAction } from '@/core/action';
import { request } from '@/core/api';
import { mediaUrl } from '@/core/mediaUrls';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { ask } from '@/design/controls/alert';
import { Icon } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { GAME_NAMES } from '../catalogue';
import { briefly, isOpenlyOnTurn, isOutOfMatch, roomPath } from '../table/room';
import { RED, useArcadeCopy, usePanel } from '../ui';
import { hostName, hostSeat, invitation, type OpenTable, standing } from './openTables';

export interface TableRowProps {
  room: OpenTable;
  /**
   * Compared with the room's host to choose between the delete and the leave wording; the request
   * sent is the same for both.
   */
  userId: string | null;
  open(): void;
  /** The table was deleted or left: the owner takes the row away. */
  removed(): void;
  fail(text: string): void;
}

/** One open table of the home's list. */
export function TableRow(props: TableRowProps) {
  const { room, open } = props;
  const { token } = useZuiTheme();
  const { copy, line, pick } = useArcadeCopy();
  const host = hostName(room);
  // Drives both the accent border and the tone of the state line, so the two cannot disagree.
  const isOnTurn = isOpenlyOnTurn(room);
  return (
    <View style={styles.row}>
      <Tap
        role="button"
        onPress={open}
        style={[styles.table, usePanel(), isOnTurn && { borderWidth: 1.5, borderColor: token('accent-ink') }]}
        pressedStyle={styles.pressed}
      >
        <ZuiAvatar silent name={host} imageUri={mediaUrl(hostSeat(room)?.avatarUrl)} metrics={{ size: 36 }} />
        <View style={styles.texts}>
          <View style={styles.game}>
            <Text numberOfLines={1} size={14} weight="bold" tone="fg">
              {pick(GAME_NAMES[room.game]) + (room.teamMode ? copy(' · 2v2', ' · ٢ ضد ٢') : '')}
            </Text>
            {room.isPrivate && <Icon name="lock-closed" size={11} color={token('fg2')} />}
          </View>
          <Text
            numberOfLines={2}
            size={12}
            weight="semibold"
            tone={isOnTurn ? 'accent' : 'quiet'}
            style={styles.state}
          >
            {line('{host} · {state}', { host: briefly(host), state: standing(room) })}
          </Text>
        </View>
        <Text size={13} weight="bold" tone="accent">
          {pick(invitation(room))}
        </Text>
      </Tap>
      {room.canDelete && <RemoveButton {...props} />}
    </View>
  );
}

/** The server deletes the table for its host, and takes anyone else off it. */
function RemoveButton({ room, userId, removed, fail }: TableRowProps) {
  const { copy } = useArcadeCopy();
  // While busy, the button is disabled and dimmed, so a second tap cannot start another removal.
  const { busy, run } = useAction();
  // The others play on without a host who has given up.
  const deletes = room.hostUserId === userId && !isOutOfMatch(room);
  // A finished table goes without a question and shows a cross in place of the bin.
  const finished = room.status === 'finished';

  const confirm = () =>
    ask({
      title: deletes ? copy('Delete table?', 'تمسح الطاولة؟') : copy('Leave table?', 'تطلع من الطاولة؟'),
      yes: copy('Confirm', 'أكّد'),
      no: copy('Cancel', 'إلغاء'),
      destructive: true,
    });

  // The order matters: the question comes first, then the request, then the report to the owner.
  // For a finished table the first test fails at once, so confirm is never called.
  async function remove() {
    if (!finished && !(await confirm())) return;
    const outcome = await run(() => request(roomPath(room.id), { method: 'DELETE', again: true }), {
      fallback: copy('Please try again.', 'حاول مرة ثانية.'),
      onError: fail,
    });
    // With any other outcome the row stays in the list, and the player can try again.
    if (outcome === 'done') removed();
  }

  // The label follows deletes and the icon follows finished, two separate conditions, so change
  // them separately.
  return (
    <Tap
      role="button"
      label={deletes ? copy('Delete table', 'امسح الطاولة') : copy('Leave table', 'اطلع من الطاولة')}
      disabled={busy}
      onPress={remove}
      style={[styles.remove, usePanel(), busy && styles.busy]}
    >
      <Icon name={finished ? 'close' : 'trash-outline'} size={15} color={RED} />
    </Tap>
  );
}

/**
 * The remove button has a width but no height: the row stretches it to match the table beside it.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 6 },
  table: {
    flex: 1,
    minHeight: 58,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingLeft: 10,
    paddingRight: 14,
    borderRadius: 12,
  },
  pressed: { opacity: 0.8 },
  texts: { flex: 1 },
  game: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  state: { textAlign: 'left' },
  remove: { width: 38, borderRadius: 12, alignItems: 'center', justifyContent: 'center' },
  busy: { opacity: 0.5 },
});
