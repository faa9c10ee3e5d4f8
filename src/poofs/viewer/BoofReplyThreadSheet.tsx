/*
 * Shows what a Poof's author and one viewer have written to each other, and sends new replies. The
 * outer sheet settles the title and mounts one `Thread` for each pair of Poof and viewer.
 * `useThread` holds the replies: it loads them, reads them again on inbox news, and sends what is
 * written through `unsent`. Loads and sends both reach the list through `joined`, so neither wipes
 * out what the other has brought. `Thread` draws that state together with the field and its
 * button.
 */
import { useCallback, useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useAction } from '@/core/action';
import { useNews, useReadingNews } from '@/core/news/useNews';
import { createOutgoing } from '@/core/outgoing/outgoing';
import { useWriting, WORDS } from '@/core/outgoing/writing';
import { useHush } from '@/core/push/useHush';
import { useSession } from '@/core/session';
import { Field } from '@/design/controls/Field';
import { Icon } from '@/design/controls/Icon';
import { Notice } from '@/design/controls/Notice';
import { useNewestInSight } from '@/design/controls/newestInSight';
import { ZuiSheet } from '@/design/controls/Sheet';
import { useCopy } from '@/design/copy';
import { Spinner } from '@/design/states/Spinner';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { typesOn } from '@/platform/keys/enterSends';
import { Tap } from '@/platform/touch/tap';
import { type BoofReply, type BoofReplyTarget, LONGEST_REPLY } from '../boof';
import { getBoofActivity, getBoofReplies, sendBoofReply } from '../boofCalls';

export interface BoofReplyThreadSheetProps {
  /**
   * Null shows nothing. Pass the same object for as long as one thread is open: `useReplier`
   * compares it by identity and asks again for a new one.
   */
  target: BoofReplyTarget | null;
  onClose(): void;
}

/** What the author of a Poof and one viewer write to each other. */
export function BoofReplyThreadSheet({ target, onClose }: BoofReplyThreadSheetProps) {
  const { copy } = useCopy();
  // Called before the early return, because hooks must run in the same order on every render.
  const replier = useReplier(target);
  if (!target) return null;
  return (
    <ZuiSheet
      visible
      title={target.title || replier || copy('Poof replies', 'ردود البوف')}
      onDismiss={onClose}
    >
      {/* Each thread has a state of its own, so a late answer can never land in another one. */}
      <Thread key={`${target.boofId} ${target.threadViewerId}`} {...target} />
    </ZuiSheet>
  );
}

/** The name of whoever has replied to the author, where the opener of the thread does not know it. */
function useReplier(target: BoofReplyTarget | null): string | undefined {
  const { userId } = useSession();
  // The name is kept along with the target it was asked for, so that it can't be taken for the
  // name in another thread.
  const [known, setKnown] = useState<{ target: BoofReplyTarget; name?: string }>();
  useEffect(() => {
    // Asks only when the title is empty and the thread belongs to someone other than the current
    // user, which is the author's side. In their own thread a viewer gets no name from here.
    if (!target || target.title || target.threadViewerId === userId) return;
    getBoofActivity(target.boofId).then(
      ({ replyThreads }) => {
        // If nobody in the activity matches, the name stays undefined and the sheet falls back to
        // its general title. A failed request ends the same way, as its error is dropped: a
        // missing name is no reason to disturb the thread.
        const thread = replyThreads.find((each) => each.threadViewerId === target.threadViewerId);
        setKnown({ target, name: thread?.name });
      },
      () => {},
    );
  }, [target, userId]);
  // If the answer for thread A comes after B was opened, `known.target` is A and B gets undefined
  // instead of A's name.
  return known?.target === target ? known?.name : undefined;
}

/** Replies that the server does not have yet. */
const unsent = createOutgoing<string, BoofReply>('boof-replies', {
  // Sees just the parcel, not the hook that made it, so the body has to carry both ids as well as
  // the text. What remains of the parcel is passed on to the request as it is.
  send: ({ body, ...parcel }) => {
    const { boofId, threadViewerId, text } = body as Record<string, string>;
    return sendBoofReply(boofId, threadViewerId, text, parcel);
  },
});

/** A load and a send may cross: whichever ends last adds to what the other brought. */
const joined = (first: BoofReply[], then: BoofReply[]) => [
  ...first,
  ...then.filter((reply) => !first.some(({ id }) => id === reply.id)),
];

function useThread({ boofId, threadViewerId }: BoofReplyTarget) {
  const { copy } = useCopy();
  const [replies, setReplies] = useState<BoofReply[]>([]);
  const [photoVanished, setPhotoVanished] = useState(false);
  const [message, setMessage] = useState('');
  // Two separate actions, so loading and sending each have a busy flag and a spinner of their own.
  // Their errors share the one `message`.
  const { busy: loading, run: runLoad } = useAction();
  const { busy: sending, run: runSend } = useAction();

  // Lets a failure through to its caller: `load` turns it into a message, while the reading set
  // off by news drops it and leaves the replies as they were.
  const read = useCallback(async () => {
    const answer = await getBoofReplies(boofId, threadViewerId);
    // The server's list goes first, and held replies that it lacks follow. An answer of [a, b]
    // over a held [b, c] gives [a, b, c], with b in the server's version. A held reply that the
    // server no longer lists therefore stays while this thread is mounted.
    setReplies((held) => joined(answer.replies ?? [], held));
    setPhotoVanished(Boolean(answer.photoVanished));
  }, [boofId, threadViewerId]);
  // Clears the old message first, so a retry doesn't go on showing the error it is meant to get
  // past.
  const load = useCallback(() => {
    setMessage('');
    runLoad(read, {
      fallback: copy('Could not load replies.', 'تعذر تحميل الردود.'),
      onError: setMessage,
      quiet: true,
      // One that is under way may still answer with what was before.
      setting: 'thread',
    });
  }, [read, runLoad, copy]);
  // Runs on mount, and again whenever `load` changes, which happens when the ids, `runLoad` or
  // `copy` do.
  useEffect(load, [load]);
  // What the other one writes meanwhile shows here, and need not ring.
  useNews(
    'inbox',
    useCallback(() => read().catch(() => {}), [read]),
  );
  // One string names this thread to both hooks below, so they always speak of the same one.
  const link = `/boofs/${boofId}?viewer=${threadViewerId}`;
  useHush(link);
  useReadingNews({ link });
  // Uses the same pair of ids that keys `Thread`, so that the words written belong to this one
  // thread.
  const { text, write, send: sendWritten } = useWriting(unsent, `${boofId} ${threadViewerId}`, WORDS, load);

  function send() {
    const body = { boofId, threadViewerId, text: text.trim() };
    // The keyboard's submit key gets here without passing the button's disabled state, so blank
    // text has to be stopped here too.
    if (!body.text) return;
    const work = async () => {
      setMessage('');
      const reply = await sendWritten({ path: '', body });
      // Without a reply in hand nothing is added. If a reading has already brought this one,
      // `joined` finds its id and leaves the list as it was. The updater form works on the newest
      // list, not on the one from when the send began.
      if (reply) setReplies((held) => joined(held, [reply]));
    };
    void runSend(work, {
      fallback: copy('Could not send reply.', 'تعذر إرسال الرد.'),
      onError: setMessage,
    });
  }

  return { replies, photoVanished, message, loading, sending, load, text, write, send };
}

/**
 * An empty list has three faces: a spinner while loading, nothing but the notice after an error,
 * and "No replies yet." otherwise. Replies already held stay in view during a reload.
 */
function Thread(target: BoofReplyTarget) {
  const { copy } = useCopy();
  const theme = useZuiTheme();
  const { replies, photoVanished, message, loading, sending, load, text, write, send } = useThread(target);
  // Trims just as `send` does, so the button never looks ready for text that `send` would refuse.
  const isReady = text.trim() !== '';
  const { list, follow, scrolling } = useNewestInSight();

  // Both the submit key and the button come through here, and `follow` has run before the new
  // reply can reach the list.
  function sendHere() {
    follow();
    send();
  }

  // Chosen by the same flag as the button's background, so that arrow and spinner stand out on
  // either one.
  const ink = theme.token(isReady ? 'on-accent' : 'fg3');

  return (
    <View style={styles.thread}>
      {photoVanished && (
        <View style={[styles.banner, { backgroundColor: theme.alpha('accent', 0.12) }]}>
          <Icon name="sparkles" size={14} color={theme.token('accent-ink')} />
          <Text size={13} tone="quiet" style={styles.shrinking}>
            {copy('Poof vanished · replies stay until 24h', 'اختفى البوف · الردود مستمرة حتى ٢٤ ساعة')}
          </Text>
        </View>
      )}
      {message !== '' && <Notice message={message} retry={load} />}
      <ScrollView
        ref={list}
        {...scrolling}
        style={styles.list}
        contentContainerStyle={styles.bubbles}
        keyboardShouldPersistTaps="handled"
      >
        {replies.map((reply) => (
          <Bubble key={reply.id} reply={reply} />
        ))}
        {replies.length === 0 && (
          <View style={styles.empty}>
            {loading ? (
              <Spinner />
            ) : (
              message === '' && (
                <Text size={14} tone="quiet">
                  {copy('No replies yet.', 'لا توجد ردود بعد.')}
                </Text>
              )
            )}
          </View>
        )}
      </ScrollView>
      <View style={styles.writing}>
        <Field
          value={text}
          maxLength={LONGEST_REPLY}
          placeholder={copy('Reply before 24h ends…', 'رد قبل انتهاء ٢٤ ساعة…')}
          onChangeText={write}
          onSubmitEditing={sendHere}
          {...typesOn()}
          style={[styles.field, { borderColor: theme.token('border') }]}
        />
        <Tap
          role="button"
          label={copy('Send reply', 'إرسال الرد')}
          disabled={sending || !isReady}
          onPress={sendHere}
          style={[styles.send, { backgroundColor: theme.token(isReady ? 'accent' : 'bg3') }]}
        >
          {sending ? <Spinner size="small" color={ink} /> : <Icon name="arrow-up" size={20} color={ink} />}
        </Tap>
      </View>
    </View>
  );
}

function Bubble({ reply }: { reply: BoofReply }) {
  const theme = useZuiTheme();
  // Sides go by sender, not by role: author and viewer each see their own replies at the end in
  // the accent colour.
  const isOwn = reply.senderId === useSession().userId;
  const look = isOwn
    ? ({
        alignSelf: 'flex-end',
        backgroundColor: theme.token('accent'),
        borderColor: theme.token('accent'),
      } as const)
    : ({
        alignSelf: 'flex-start',
        backgroundColor: theme.token('bg2'),
        borderColor: theme.token('border'),
      } as const);
  return (
    <View style={[styles.bubble, look]}>
      <Text size={15} tone={isOwn ? 'on-accent' : 'fg'}>
        {reply.text}
      </Text>
    </View>
  );
}

/**
 * The list stops growing at 300 and scrolls from there, which leaves room for the banner and the
 * field within the 460 of the thread.
 */
const styles = StyleSheet.create({
  thread: { maxHeight: 460, flexShrink: 1, gap: 10 },
  banner: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    padding: 8,
    borderRadius: 12,
  },
  shrinking: { flexShrink: 1 },
  list: { maxHeight: 300 },
  bubbles: { gap: 6 },
  empty: { minHeight: 72, alignItems: 'center', justifyContent: 'center' },
  bubble: { maxWidth: '82%', paddingHorizontal: 13, paddingVertical: 8, borderRadius: 18, borderWidth: 1 },
  writing: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  field: {
    flex: 1,
    minWidth: 0,
    minHeight: 44,
    lineHeight: 24,
    paddingVertical: 8,
    paddingHorizontal: 16,
    borderRadius: 22,
    borderWidth: 1,
  },
  send: { width: 44, height: 44, borderRadius: 22, alignItems: 'center', justifyContent: 'center' },
});
