/*
 * Shows one support thread and lets the member or the staff write in it. The thread is read from
 * `address`, and messages and status changes are posted to that same address. Both kinds of change
 * go through `change`, which reads the thread again after success, so the list shows the server's
 * version. News, a return to the screen and the writing hook's callback call `refresh` instead.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { useAction } from '@/core/action';
import { request } from '@/core/api';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { useRemote } from '@/core/data/remote';
import { useNews, useReadingNews } from '@/core/news/useNews';
import { createOutgoing } from '@/core/outgoing/outgoing';
import { useWriting, WORDS } from '@/core/outgoing/writing';
import { useHush } from '@/core/push/useHush';
import { Action } from '@/design/controls/Action';
import { Field } from '@/design/controls/Field';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { useNewestInSight } from '@/design/controls/newestInSight';
import { Page } from '@/design/controls/Page';
import { Refresh } from '@/design/controls/Refresh';
import { useCopy } from '@/design/copy';
import { startsRightToLeft } from '@/design/scripts';
import { Empty } from '@/design/states/Empty';
import { Text } from '@/design/Text';
import { MessageText } from '@/messages/text/MessageText';
import { KeyboardAvoider } from '@/platform/keys/keyboard';
import { growsWithText } from '@/platform/text/growing';
import { directionProps } from '@/platform/text/textDirection';
import {
  SUPPORT,
  SUPPORT_NAME,
  type SupportAction,
  type SupportConversation,
  type SupportMessage,
} from './conversation';

/** Messages that the server does not have yet. */
const unsent = createOutgoing<string, unknown>('support');

/** A member's conversation with the support. The staff answer on the same screen. */
export function SupportThread({ id }: { id: string }) {
  // The id is encoded because a slash or question mark in it would otherwise change the path.
  const address = `${SUPPORT}/${encodeURIComponent(id)}`;
  const { copy } = useCopy();
  const { data, error, loading, reload, refresh } = useRemote<SupportConversation>(address);
  const { busy, error: sendError, run, setError } = useAction();
  // The draft and its sending are keyed by the thread id in the `unsent` store, which lives
  // outside the component and so outlasts this screen.
  const {
    text,
    write,
    send: sendWritten,
    isSending,
  } = useWriting(unsent, id, WORDS, () => {
    // `sendError` stays in the notice until cleared, so an old failure would otherwise remain
    // above the messages.
    setError(null);
    void refresh();
  });
  const { list, follow, scrolling } = useNewestInSight();
  // An answer comes while its asker waits here.
  useNews('inbox', refresh);
  useRefreshWhenShown(refresh);
  useHush(`/support/${id}`);
  useReadingNews({ link: `/support/${id}` });

  // The reload hangs on the work's success: if `work` rejects, `then` is skipped and `run` gets
  // the failure along with the fallback text.
  const change = (work: () => Promise<unknown>) =>
    run(() => work().then(reload), { fallback: 'Could not send.' });
  // Returns a function, so nothing is sent until `change` calls it inside `run`. `follow` is
  // called before the request begins, not after it succeeds.
  const send = (body: SupportAction) => () => {
    follow();
    return sendWritten({ path: address, body });
  };
  // Also returns a function for `change`. It names the wanted status instead of asking for a
  // switch, so a repeated request still asks for the same result.
  const setStatus = (status: SupportConversation['status']) => () =>
    request(address, {
      method: 'POST',
      body: { action: 'status', status } satisfies SupportAction,
      again: true,
      chooses: 'status',
    });

  // A loading error takes precedence over a sending error. The notice offers a retry just for the
  // loading error; after a failed send, the Send button is the way to try again.
  const failure = error ?? sendError;
  // False while there is no data, but the button that reads it appears only once `data` says this
  // is the staff's view.
  const resolved = data?.status === 'resolved';
  return (
    <Page title={SUPPORT_NAME}>
      <KeyboardAvoider style={styles.fill}>
        {failure && <Notice message={failure} retry={error ? reload : undefined} />}
        <ScrollView
          ref={list}
          style={styles.fill}
          contentContainerStyle={styles.messages}
          {...scrolling}
          refreshControl={<Refresh refreshing={loading && !!data && !busy} onRefresh={reload} />}
        >
          {data?.messages.map((message) => (
            <Message key={message.id} message={message} />
          ))}
          {!data?.messages.length &&
            (loading ? <Loading /> : data && <Empty boxed figure="inbox" message="How can we help?" />)}
        </ScrollView>
        <View style={styles.foot}>
          {data?.isStaffView && (
            <Action
              quiet
              label={resolved ? 'Reopen' : 'Resolve'}
              disabled={busy}
              onPress={() => change(setStatus(resolved ? 'open' : 'resolved'))}
            />
          )}
          <View style={styles.composer}>
            <Field
              multiline
              placeholder={isSending || busy ? copy('Sending…', 'جاري الإرسال…') : 'Reply to Support'}
              aria-label="Reply to Support"
              value={text}
              onChangeText={write}
              style={[growsWithText, styles.field]}
            />
            <Action
              label="Send"
              disabled={busy || !text.trim()}
              onPress={() => change(send({ action: 'send', body: text.trim() }))}
            />
          </View>
        </View>
      </KeyboardAvoider>
    </Page>
  );
}

/**
 * The sender's name is aligned by the script of the body, not by its own, so both lines of a
 * message stand on the same side. An empty name falls back to the support's name.
 */
function Message({ message: { senderName, body } }: { message: SupportMessage }) {
  const rtl = startsRightToLeft(body);
  // `as const` keeps the type at `'right' | 'left'`; a plain string would not fit the text style.
  const side = { textAlign: rtl ? 'right' : 'left' } as const;
  return (
    <View style={styles.message}>
      <Text size={13} weight="bold" tone="quiet" style={side}>
        {senderName || SUPPORT_NAME}
      </Text>
      <Text {...directionProps(rtl)} size={16} tone="fg" style={[styles.body, side]}>
        <MessageText text={body} />
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  messages: { flexGrow: 1, padding: 20, gap: 16 },
  message: { gap: 4 },
  body: { lineHeight: 24 },
  foot: { padding: 12, gap: 8 },
  composer: { flexDirection: 'row', alignItems: 'flex-end', gap: 8 },
  field: {
    flex: 1,
    minHeight: 44,
    maxHeight: 140,
    lineHeight: 24,
    paddingVertical: 9,
    borderRadius: 22,
    textAlignVertical: 'center',
  },
});
