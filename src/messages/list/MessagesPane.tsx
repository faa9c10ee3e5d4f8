/*
 * Shows the conversation list with everything that hangs on it: the requests folder, selection,
 * the long-press menu, the "New chat" sheet and the report sheet. Threads and server actions come
 * from `useConversations`; `listView` turns the threads into the rows to draw, and the rows call
 * back into the handlers here. What is selected, swiped open, ticked or being reported is held at
 * this level, so that rows and sheets stay without it. Ids held here can outlive their threads, so
 * they are matched against the current data before use.
 */
import { useRouter } from 'expo-router';
import { useMemo, useState } from 'react';
import { View } from 'react-native';
import { useLatest } from '@/core/latest';
import { useSession } from '@/core/session';
import { useInFront } from '@/core/shell/inFront';
import { useNextScreens } from '@/core/shell/nextScreens';
import { useStepBack } from '@/core/shell/stepBack';
import { formatDate } from '@/core/time/dates';
import { toggled } from '@/core/toggled';
import { alert } from '@/design/controls/alert';
import { List } from '@/design/controls/List';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { Refresh } from '@/design/controls/Refresh';
import { useCopy } from '@/design/copy';
import { clearField } from '@/design/legible';
import { Empty } from '@/design/states/Empty';
import { useZuiTheme } from '@/design/theme';
import { MessageDevices } from '../pin/MessageDevices';
import { PinPrompt } from '../pin/PinPrompt';
import { UnlockHistory } from '../pin/UnlockHistory';
import type { ThreadSummary } from '../state/records';
import { ConversationRow, ROW_HEIGHT } from './ConversationRow';
import { DmSwipeRow } from './DmSwipeRow';
import { LeaveRequestsRow, RequestsRow, SelectionBar } from './listHeads';
import { listView } from './listModel';
import { NewChatSheet } from './NewChatSheet';
import { ReportSheet } from './ReportSheet';
import { UnsentElsewhere } from './UnsentElsewhere';
import { useConversations } from './useConversations';
import { useSelection } from './useSelection';

/** Lets the last row rise above the dock of the home shell. */
const FOOT = 110;

/**
 * Stands outside the component so that each render hands `useNextScreens` the same array.
 */
const NEXT = [
  () => import('@/routes/chat/[id]'),
  // A browser takes longer over the first date that it writes than over half a chat.
  async () => formatDate(0, undefined, {}),
];

const keyOf = ({ id }: ThreadSummary) => id;

/**
 * The host owns whether the sheet is open; the pane can ask for a change through `onPickerChange`
 * but keeps no copy.
 */
export interface MessagesPaneProps {
  /** Whether the "New chat" sheet is open; the button for it belongs to the host. */
  pickerOpen: boolean;
  onPickerChange(open: boolean): void;
}

export function MessagesPane({ pickerOpen, onPickerChange }: MessagesPaneProps) {
  const router = useRouter();
  const inFront = useInFront();
  const theme = useZuiTheme();
  const { copy } = useCopy();
  const { userId, sessionGeneration } = useSession();
  const { messages, list, readIds, busy, actionError, pingedId, actions } = useConversations();
  // A wish, not the state shown: `listView` answers with `inRequests`. When no requests are left,
  // it lists the ordinary chats even though this is still true.
  const [showRequests, setShowRequests] = useState(false);
  const selection = useSelection();
  // One id for the whole list, so no two rows can be named as swiped open at once.
  const [openRowId, setOpenRowId] = useState<string | null>(null);
  // The report sheet is mounted while this is set, so each report starts with fresh choices.
  const [reportTarget, setReportTarget] = useState<ThreadSummary>();
  const [pickedUserIds, setPickedUserIds] = useState<string[]>([]);
  useNextScreens(NEXT);

  const { data } = list;
  const { rows, requests, inRequests } = useMemo(
    () => listView(data?.threads ?? [], readIds, showRequests),
    [data, readIds, showRequests],
  );
  useStepBack(() => setShowRequests(false), inRequests);
  useStepBack(selection.end, selection.ids !== null);
  // Whoever is no friend any more stands in the sheet no longer, where they could be taken out.
  const picked = pickedUserIds.filter((id) => data?.recipients.some((friend) => friend.id === id));
  // What is chosen among the requests stays out of the list, where nobody sees that it would go too.
  const chosen = selection.ids?.filter((id) => rows.some((thread) => thread.id === id));
  // The threads must have been fetched for the user who is signed in now. After a change of
  // account `data` may still be the former viewer's, and DmPreview would try to open those
  // messages as the wrong user. `!!userId` also keeps two missing ids from counting as equal.
  const readable = !!userId && userId === data?.viewerId && messages.ready && !messages.needsPin;
  // The first error that is set wins. The header shows it while the sheet is closed, the sheet
  // while it is open, so it never stands in both.
  const error = messages.error || list.error || actionError;

  /** A tick that was left there would stand out of sight in a long list, and make the next chat a group. */
  function closePicker() {
    setPickedUserIds([]);
    onPickerChange(false);
  }

  // Rows and unsent bars come through here too. Closing the sheet first means that coming back
  // finds neither the sheet nor old ticks.
  function openChat(id: string) {
    closePicker();
    router.push({ pathname: '/chat/[id]', params: { id } });
  }

  // Offers the actions of the swipe without dragging, and is the way into selecting. Requests
  // cannot be pinned, so they get no pin entry, just as their row gets `canPin` false.
  function showMenu(thread: ThreadSummary) {
    const pin = {
      text: thread.pinned ? copy('Unpin', 'إلغاء التثبيت') : copy('Pin', 'تثبيت'),
      onPress: () => actions.togglePin(thread),
    };
    // Swiping is disabled during a selection, so a row with its buttons out is shut before the
    // selection begins.
    const select = () => {
      setOpenRowId(null);
      selection.add(thread.id);
    };
    alert(thread.otherName, undefined, [
      ...(thread.isRequest ? [] : [pin]),
      { text: copy('Select', 'تحديد'), onPress: select },
      { text: copy('Report', 'بلاغ'), onPress: () => setReportTarget(thread) },
      {
        text: copy('Delete conversation', 'حذف المحادثة'),
        style: 'destructive',
        onPress: () => actions.remove(thread),
      },
      { text: copy('Cancel', 'إلغاء'), style: 'cancel' },
    ]);
  }

  // Any result but 'done' leaves the selection open with the ids that it still holds, so that the
  // rest can be tried again.
  async function removeSelected() {
    if ((await actions.removeAll(chosen ?? [], selection.drop)) === 'done') selection.end();
  }

  // Runs when `openWith` has found the chat. By then the sheet may be closed or another screen in
  // front, and a late answer must not pull the reader away. `useLatest` is there so that
  // `pickerOpen` is the value at that moment, not the one at the tap.
  const openFound = useLatest((threadId: string) => {
    if (pickerOpen && inFront()) openChat(threadId);
  });

  // With `selection.ids` null, `selected` is undefined and the row draws no tick; with an empty
  // array it is false and draws an empty circle. The same null decides whether a tap toggles the
  // row or opens its chat. Ages are measured from `fetchedAt`, so all rows share one clock.
  const renderRow = ({ item: thread }: { item: ThreadSummary }) => (
    <DmSwipeRow
      rowId={thread.id}
      openRowId={openRowId}
      onOpenRowChange={setOpenRowId}
      disabled={selection.ids !== null}
      rowBackground={theme.token('bg')}
      accentColor={clearField('#FFFFFF', theme.token('accent'))}
      canPin={!thread.isRequest}
      isPinned={!!thread.pinned}
      selected={selection.ids?.includes(thread.id)}
      canQuickPing={!thread.isRequest && !thread.blocked && !!data?.canSend && !messages.needsPin}
      onTapRow={() => (selection.ids ? selection.toggle(thread.id) : openChat(thread.id))}
      onLongPressRow={() => showMenu(thread)}
      onPin={() => actions.togglePin(thread)}
      onQuickPing={() => actions.sendQuickPing(thread)}
      onReport={() => setReportTarget(thread)}
      onDelete={() => actions.remove(thread)}
    >
      <ConversationRow
        thread={thread}
        ready={readable}
        generation={sessionGeneration}
        now={list.fetchedAt}
        selected={selection.ids?.includes(thread.id)}
        pinged={pingedId === thread.id}
      />
    </DmSwipeRow>
  );

  // An empty `chosen` is still truthy, so the selection bar stays with a count of 0 until the
  // selection ends; undefined hides it.
  const header = (
    // From no height at all it would grow upwards in a browser: whoever has many chats would not see what to do.
    <View style={{ minHeight: 1 }}>
      {chosen && (
        <SelectionBar count={chosen.length} busy={busy} onCancel={selection.end} onDelete={removeSelected} />
      )}
      {error && !pickerOpen ? <Notice message={error} retry={actions.retry} /> : null}
      <MessageDevices variant="alert" />
      <PinPrompt show={messages.pinKnown && messages.needsSetup} />
      <UnlockHistory />
      {data && <UnsentElsewhere threads={data.threads} onOpen={openChat} />}
      {inRequests && <LeaveRequestsRow onPress={() => setShowRequests(false)} />}
      {!inRequests && requests.length > 0 && (
        <RequestsRow requests={requests} onPress={() => setShowRequests(true)} />
      )}
    </View>
  );

  // Returns null where the header already explains the empty list: by the error notice, or by the
  // row that leads to the requests. Loading stands for the first fetch, "No conversations yet."
  // for an answer without any threads.
  function withoutRows() {
    if (!data) return list.error ? null : <Loading />;
    return requests.length > 0 ? null : <Empty figure="inbox" message="No conversations yet." />;
  }

  // The refresh spinner waits for data, since Loading covers the first fetch. `onToggle` starts
  // from the filtered `picked`, so the next tick also clears former friends from the state. A
  // report that fails skips the `then`, and its sheet stays open.
  return (
    <>
      <List
        items={rows}
        keyOf={keyOf}
        estimatedHeight={ROW_HEIGHT}
        renderItem={renderRow}
        header={header}
        empty={withoutRows()}
        paddingBottom={FOOT}
        refreshControl={<Refresh refreshing={list.loading && data !== null} onRefresh={actions.retry} />}
      />
      <NewChatSheet
        visible={pickerOpen}
        recipients={data?.recipients}
        pickedIds={picked}
        busy={busy}
        error={error}
        onToggle={(id) => setPickedUserIds(toggled(picked, id))}
        onOpen={() => actions.openWith(picked, openFound)}
        onDismiss={closePicker}
      />
      {reportTarget && (
        <ReportSheet
          thread={reportTarget}
          onSubmit={(report) => actions.report(reportTarget, report).then(() => setReportTarget(undefined))}
          onDismiss={() => setReportTarget(undefined)}
        />
      )}
    </>
  );
}
