/*
 * Collects a reason and sends a report on a table or a player, or blocks the player after a
 * question. Both go to the same address of the room through one function, which closes the card
 * with the text to show. The chosen reason is kept outside the component under a name made of
 * table and target, and each way of closing the card clears it.
 */
import { View } from 'react-native';
import { useAction } from '@/core/action';
import { request } from '@/core/api';
import { useBegun } from '@/core/data/begun';
import { announceAudienceChanged } from '@/core/posting/postEvents';
import { useStepBack } from '@/core/shell/stepBack';
import { ask } from '@/design/controls/alert';
import type { Pair } from '@/design/sentence';
import { isOnlineOnly } from '../../catalogue';
import { Caption, Card, Choices, Slanted, useArcadeCopy } from '../../ui';
import {
  type ArcadeRoom,
  type ArcadeSeat,
  REPORT_REASONS,
  type ReportReason,
  type RoomSafetyReport,
  roomPath,
} from '../room';

/**
 * Either the whole table or one seat at it.
 */
export type ReportTarget = 'table' | ArcadeSeat;

const REASON_NAMES: Record<ReportReason, Pair> = {
  inappropriate: ['Inappropriate', 'غير لائق'],
  harassment: ['Harassment', 'مضايقة'],
  spam: ['Spam', 'سبام'],
  other: ['Other', 'شي ثاني'],
};

interface SafetyProps {
  table: ArcadeRoom;
  target: ReportTarget;
  /** With what came of it, or null when nothing was sent. */
  close(text: string | null): void;
}

/** Reports the table, or reports or blocks one player. */
export function Safety({ table, target, close: closeCard }: SafetyProps) {
  const { copy, pick } = useArcadeCopy();
  // As a match of Tile Run ends, the card goes on in another place.
  const place = `report at ${table.id} of ${target === 'table' ? target : target.seatIndex}`;
  // Kept under the place rather than in component state, so a card mounted again for the same
  // table and target still has the reason chosen before.
  const { fields, change, forget } = useBegun<{ reason: ReportReason }>(place, { reason: 'inappropriate' });
  const { reason } = fields;
  const { busy, run } = useAction();
  const choose = (chosen: ReportReason) => change({ reason: chosen });
  // Each way out comes through here. The kept reason is forgotten first, so the next report on the
  // same target starts from the default again.
  const close = (text: string | null) => {
    forget();
    closeCard(text);
  };
  // Stepping back counts as Cancel: nothing is sent and null is passed on.
  useStepBack(() => close(null));
  // A bot is nobody to report: the table stands in for it.
  const player = target !== 'table' && target.userId ? { ...target, userId: target.userId } : null;

  // The card closes after a failure as well, then with the error's text in place of the success
  // line, so the screen's notice tells what happened either way.
  const send = (body: RoomSafetyReport, done: string) =>
    run(
      async () => {
        await request(`${roomPath(table.id)}/safety`, { method: 'POST', body, again: true });
        // Announced only once the request has gone through, and only for a block: a report leaves
        // the audience as it was.
        if (body.action === 'block') announceAudienceChanged();
        close(done);
      },
      { fallback: copy('Please try again.', 'حاول مرة ثانية.'), onError: close },
    );

  // Nothing is sent until the question is answered with yes. After a no the card stays open with
  // its reason.
  async function block(targetUserId: string) {
    // "Cancel" stands right below.
    const agreed = await ask({
      title: copy('Block this account?', 'تبغى تحظر هذا الحساب؟'),
      yes: copy('Block', 'حظر'),
      no: copy('Cancel', 'إلغاء'),
      destructive: true,
    });
    if (agreed) void send({ action: 'block', targetUserId }, copy('Blocked.', 'تم الحظر.'));
  }
  // Shown below as two rows, the first two reasons and then the rest. Both rows share one value,
  // so choosing in one clears the other.
  const reasons = REPORT_REASONS.map((value) => [value, pick(REASON_NAMES[value])] as const);
  // Without a player, which includes a seat with no user id, the report is about the room and
  // names no account.
  const report: RoomSafetyReport = player
    ? { action: 'report_player', targetUserId: player.userId, reason }
    : { action: 'report_room', reason };

  return (
    <Card>
      <Caption
        text={
          player
            ? copy('Report {name}', 'بلّغ عن {name}', { name: player.name })
            : copy('Report this table', 'بلّغ عن هذي الطاولة')
        }
      />
      {!player && isOnlineOnly(table.game) && ['playing', 'finished'].includes(table.status) && (
        <Caption
          text={copy(
            'To report or block a player, hold their name below.',
            'عشان تبلّغ عن لاعب أو تحظره، اضغط مطوّل على اسمه تحت.',
          )}
        />
      )}
      <View style={{ gap: 6 }}>
        <Choices options={reasons.slice(0, 2)} value={reason} onChange={choose} />
        <Choices options={reasons.slice(2)} value={reason} onChange={choose} />
      </View>
      <Slanted
        label={copy('Send report', 'أرسل البلاغ')}
        icon="flag"
        disabled={busy}
        onPress={() => send(report, copy('Report sent.', 'وصلنا البلاغ.'))}
      />
      {player && !player.blockedByMe && (
        <Slanted
          label={copy('Block {name}', 'احظر {name}', { name: player.name })}
          icon="ban"
          disabled={busy}
          onPress={() => block(player.userId)}
        />
      )}
      <Slanted label={copy('Cancel', 'إلغاء')} icon="close" onPress={() => close(null)} />
    </Card>
  );
}
