/*
 * Draws one conversation and ties together the parts that act on it. `useThread` supplies the chat
 * and its state, and the composer, the sheets and the list's callbacks all work on that same chat.
 * The list shows the loaded messages without those taken back, plus those still on their way. This
 * component itself keeps only what is open at the moment: a sheet, the chosen message, the one to
 * forward and the photo in view.
 */
import { useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSession } from '@/core/session';
import { useFocusEffect } from '@/core/shell/focusEffect';
import { wait } from '@/core/time/wait';
import { BarButton } from '@/design/controls/bars';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { Page } from '@/design/controls/Page';
import { useCopy } from '@/design/copy';
import { Empty } from '@/design/states/Empty';
import { PhotoViewer } from '@/media/PhotoViewer';
import { KeyboardAvoider } from '@/platform/keys/keyboard';
import { StaysPut } from '@/platform/touch/secondTap';
import { Composer } from '../compose/Composer';
import { createChatComposer } from '../compose/chatComposer';
import { Forwarding } from '../compose/Forwarding';
import { LeftWords, Unsent } from '../compose/Unsent';
import { BLOCKED } from '../engine/protocol';
import { UnlockHistory } from '../pin/UnlockHistory';
import { MessageList, type MessageListRef } from '../rows/MessageList';
import { useMessagesOnTheirWay } from '../state/outgoingMessages';
import { useStanding } from '../state/takenBack';
import { ChatTitle } from './ChatTitle';
import { type ConversationSheet, ConversationSheets } from './ConversationSheets';
import { type ChatMessage, mayPin, messageSummary } from './chatMessage';
import { DmRequestBar } from './DmRequestBar';
import { MessageSheet } from './MessageSheet';
import { NewKeysNotice } from './NewKeysNotice';
import { withOutgoing } from './onItsWay';
import { QuoteBar } from './QuoteBar';
import { togglePin } from './threadActions';
import { resetKey } from './threadStore';
import { useThread } from './useThread';

/** For so long the list keeps the reader's place when rows have come in front, whatever else moves it. */
const PLACE_HELD_MS = 350;

/** One conversation. Another `threadId` needs another key. */
export function ChatScreen({ threadId }: { threadId: string }) {
  const { chat, state, locked, notice, retry } = useThread(threadId);
  const { thread, loading, refreshedAt } = state;
  const { userId } = useSession();
  const { copy } = useCopy();
  // Made in the first render only, with the chat and user of that moment. Later values would not
  // reach it, which is one reason why another conversation needs a fresh mount.
  const [composer] = useState(() => createChatComposer(chat, userId ?? ''));
  const standing = useStanding(state.messages, userId, threadId);
  // Outgoing messages are added after the filter, so that only loaded ones are held against the
  // list of those taken back.
  const messages = withOutgoing(standing, useMessagesOnTheirWay(userId, threadId));
  useEffect(composer.open, []);
  useFocusEffect(composer.seeToUnsent);

  const list = useRef<MessageListRef>(null);
  const [sheet, setSheet] = useState<ConversationSheet | null>(null);
  const [chosenId, setChosenId] = useState<string | null>(null);
  // Holds the message itself, not its id, so forwarding goes on with what was picked even if the
  // row changes or goes.
  const [forwarded, setForwarded] = useState<ChatMessage | null>(null);
  const [viewed, setViewed] = useState<string | null>(null);
  // Stays one object as long as the chat does, so that opening a sheet does not by itself hand the
  // list a new prop.
  const actions = useMemo(
    () => ({
      choose: setChosenId,
      view: setViewed,
      // The ref is read at the time of the call. While the list is not mounted, as in an empty
      // chat, the call does nothing.
      scrollTo: (id: string) => list.current?.scrollTo(id),
      awaitFile: chat.awaitFile,
    }),
    [chat],
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: a block or a cleared history closes the sheet
  useEffect(() => setChosenId(null), [resetKey(thread)]);

  // The invitation needs certainty that nothing was written: older pages or a locked history rule
  // it out. A first message on its way already counts, so the list takes over at once.
  const isNew = thread?.canSend && messages.length === 0 && !thread.hasMoreMessages && !locked;
  const pinned = thread?.pinnedMessage;
  // Looked up anew in each render: the sheet follows an edit of the message, and goes when the
  // message leaves the list.
  const chosen = messages.find(({ id }) => id === chosenId);

  async function showPinned(id: string) {
    if (!chat.find(id)) {
      // The order matters: the pages back to the message must be there before the list can scroll
      // to it, and a scroll within the 350 ms would meet the list still holding the reader's
      // place.
      await chat.readBackTo(id);
      await wait(PLACE_HELD_MS);
    }
    actions.scrollTo(id);
  }

  // The middle shows the first that applies: invitation, list, loading sign. Below it stands the
  // composer or, once loading is over and nothing can be sent, the words and messages left behind,
  // so that they stay within reach. The notice's retry turns to `retry` only if `submitAgain`
  // answers with nothing truthy.
  return (
    <Page
      title={<ChatTitle thread={thread} />}
      trailing={
        thread && <BarButton icon="ellipsis-horizontal" label="More" onPress={() => setSheet('menu')} />
      }
    >
      <KeyboardAvoider style={styles.fill}>
        <View style={styles.fill}>
          <View style={styles.head}>
            {notice !== '' && <Notice message={notice} retry={() => composer.submitAgain() || retry()} />}
            {thread && <NewKeysNotice threadId={threadId} refreshedAt={refreshedAt} />}
            {pinned && (
              <QuoteBar
                heading={state.reading ? `Reading older messages… ${messages.length}` : 'Pinned message'}
                summary={messageSummary(pinned)}
                style={styles.pinned}
                onPress={() => showPinned(pinned.id)}
                closeLabel="Unpin"
                onClose={mayPin(thread) ? () => togglePin(chat, pinned) : undefined}
              />
            )}
          </View>
          {locked && <UnlockHistory />}
          <View style={styles.fill}>
            {isNew ? (
              <Empty boxed figure="inbox" message={copy('Write the first message.', 'اكتب أول رسالة.')} />
            ) : thread ? (
              <MessageList
                ref={list}
                {...{ thread, messages, refreshedAt, actions }}
                onOlder={chat.reachBack}
                onEnd={chat.showEnd}
              />
            ) : (
              loading && <Loading />
            )}
          </View>
          {thread?.isRequest && (
            <DmRequestBar endpoint={chat.path} name={thread.otherUser.name} onAccepted={() => chat.load()} />
          )}
          {thread?.canSend && (
            <StaysPut>
              <Composer composer={composer} thread={thread} voiceLimit={state.voiceLimit} />
            </StaysPut>
          )}
          {!thread?.canSend && !loading && (
            <>
              {thread && (
                <Notice message={thread.blocked ? BLOCKED : 'Sending is unavailable for this account.'} />
              )}
              <LeftWords composer={composer} />
              <Unsent composer={composer} />
            </>
          )}
          <Forwarding chat={chat} source={forwarded} close={() => setForwarded(null)} />
        </View>
      </KeyboardAvoider>
      <ConversationSheets chat={chat} shown={sheet} show={setSheet} scrollTo={actions.scrollTo} />
      {thread && chosen && (
        <MessageSheet
          {...{ chat, composer, thread }}
          message={chosen}
          onForward={setForwarded}
          close={() => setChosenId(null)}
        />
      )}
      {viewed && <PhotoViewer photos={[viewed]} initial={0} close={() => setViewed(null)} />}
    </Page>
  );
}

/**
 * React Native does not shrink a view unless told to, so without `flexShrink` the head would keep
 * its full height and squeeze the rest.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  // Over the keyboard of a small phone there is no room for all: what is being written stays in sight.
  head: { flexShrink: 1, overflow: 'hidden' },
  pinned: { marginHorizontal: 12, marginVertical: 4 },
});
