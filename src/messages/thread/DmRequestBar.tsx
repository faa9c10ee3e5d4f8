/*
 * Lets the reader accept, delete or block a message request. The three buttons share one `run`,
 * whose `busy` disables them all and whose `error` brings up the notice above the text. Accepting
 * ends with the parent's `onAccepted`, while deleting and blocking both end by removing the
 * conversation and, if the screen is still in front, going back.
 */
import { StyleSheet, View } from 'react-native';
import { useAction } from '@/core/action';
import { announceAudienceChanged } from '@/core/posting/postEvents';
import { useSession } from '@/core/session';
import { useGoBack } from '@/core/shell/goBack';
import { useInFront } from '@/core/shell/inFront';
import { Action } from '@/design/controls/Action';
import { Notice } from '@/design/controls/Notice';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { deleteConversation } from '../state/deleteConversation';
import { sendThreadAction } from '../state/sendThreadAction';

export interface DmRequestBarProps {
  /** The conversation's path. */
  endpoint: string;
  name: string;
  onAccepted(): unknown;
}

/** Stands under what a stranger wrote, until the reader has decided. */
export function DmRequestBar({ endpoint, name, onAccepted }: DmRequestBarProps) {
  const { token } = useZuiTheme();
  const { copy } = useCopy();
  const goBack = useGoBack();
  const inFront = useInFront();
  const { userId } = useSession();
  const { busy, error, run } = useAction();

  // The server has to know of the acceptance before `onAccepted` runs. Both are awaited, so that
  // the action lasts until the parent is done and a rejection of either reaches `run`.
  async function accept() {
    await sendThreadAction(endpoint, { action: 'accept_request' });
    await onAccepted();
  }
  async function remove() {
    await deleteConversation(userId, endpoint);
    // The bar may be gone by now: the chat's own news of this can overtake the answer.
    if (inFront()) goBack();
  }
  // The block goes first: if it fails, the error ends the function here, and the conversation
  // stays with the bar and its notice. Deleting first could take the bar away before anything was
  // blocked.
  async function block() {
    await sendThreadAction(endpoint, { action: 'block' });
    // Announced before the deletion, so that the news of the block goes out even if `remove` then
    // fails.
    announceAudienceChanged();
    await remove();
  }

  return (
    <View style={[styles.bar, { borderColor: token('border') }]}>
      {error && (
        <Notice message={copy("Couldn't do that. Please try again.", 'ما قدرنا نكمّل. حاول مرة ثانية.')} />
      )}
      <Text size={13} tone="quiet" style={styles.text}>
        {copy(
          "{name} isn't your friend. They won't know you've seen this until you accept.",
          '{name} مو من أصدقائك. ما يدري إنك شفت الرسالة لين تقبل.',
          { name },
        )}
      </Text>
      <View style={styles.buttons}>
        <Action label={copy('Accept', 'قبول')} disabled={busy} onPress={() => run(accept)} />
        <Action quiet label={copy('Delete', 'حذف')} disabled={busy} onPress={() => run(remove)} />
        <Action quiet label={copy('Block', 'حظر')} disabled={busy} onPress={() => run(block)} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { padding: 12, gap: 10, borderTopWidth: 1 },
  text: { textAlign: 'center' },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 8 },
});
