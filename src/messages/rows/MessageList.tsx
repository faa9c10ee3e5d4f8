import { useIsFocused } from 'expo-router';
import { type Ref, useCallback, useEffect, useImperativeHandle, useMemo, useRef, useState } from 'react';
import { startOfDay } from '@/core/time/dates';
import { useToday } from '@/core/time/whileShown';
import { List, type ListRef } from '@/design/controls/List';
import { announce } from '@/platform/system/announce';
import { type ChatMessage, messageSummary, type Thread } from '../thread/chatMessage';
import { SCREENFUL } from '../thread/history';
import type { RowActions } from './MessageContent';
import { MessageRow } from './MessageRow';
import { type RowModel, rowsOf } from './rowModel';

export interface MessageListRef {
  /** Brings a message to the middle of the view, if it is listed. */
  scrollTo(messageId: string): void;
}

export interface MessageListProps {
  ref: Ref<MessageListRef>;
  thread: Thread;
  messages: readonly ChatMessage[];
  refreshedAt: number;
  /** Stable: other ones draw every row again. */
  actions: RowActions;
  onOlder(): void;
  /** Whether the list follows what arrives, or its reader has scrolled up; stable as well. */
  onEnd(isShown: boolean): void;
}

const keyOf = ({ message }: RowModel) => message.id;

/** Under another screen the browser's list has no size, takes itself to be at its end, and would follow what arrives. */
function useWhileInFront(rows: RowModel[]): RowModel[] {
  const inFront = useIsFocused();
  const [shown, setShown] = useState(rows);
  if (inFront && shown !== rows) setShown(rows);
  return inFront ? rows : shown;
}

/** Says aloud that a message has arrived, for readers who cannot see it. */
function useAnnounced(newest: RowModel | undefined) {
  const heardTo = useRef(newest?.message.createdAt);
  useEffect(() => {
    if (!newest) return;
    const { message, own, sender } = newest;
    const isNew = heardTo.current !== undefined && message.createdAt > heardTo.current;
    if (isNew && !own) announce(`${sender}: ${messageSummary(message)}`);
    if (isNew || !heardTo.current) heardTo.current = message.createdAt;
  }, [newest]);
}

export function MessageList({
  ref,
  thread,
  messages,
  refreshedAt,
  actions,
  onOlder,
  onEnd,
}: MessageListProps) {
  const list = useRef<ListRef>(null);
  useEffect(() => list.current?.getState().listen('isWithinMaintainScrollAtEndThreshold', onEnd), [onEnd]);
  // Not the day of the last refresh: a phone may wake without a connection.
  const today = useToday(startOfDay);
  const rows = useWhileInFront(
    useMemo(() => rowsOf(messages, thread, refreshedAt, today), [messages, thread, refreshedAt, today]),
  );
  const renderItem = useCallback(
    ({ item }: { item: RowModel }) => <MessageRow {...item} actions={actions} />,
    [actions],
  );

  useImperativeHandle(ref, () => ({
    scrollTo(messageId) {
      const index = rows.findIndex((row) => keyOf(row) === messageId);
      if (index >= 0) list.current?.scrollToIndex({ index, viewPosition: 0.5, animated: false });
    },
  }));

  // Rows that do not fill the window cannot be scrolled to their start.
  const sparse = thread.hasMoreMessages && rows.length < SCREENFUL;
  // biome-ignore lint/correctness/useExhaustiveDependencies: what failed is asked for again once the server answers
  useEffect(() => {
    // The list tells only once that its start has been reached, although a reader may wait there without a connection.
    const isAwaited = thread.hasMoreMessages && list.current?.getState().isStartReached;
    if (sparse || isAwaited) onOlder();
  }, [sparse, refreshedAt, onOlder]);

  // A reader who writes from further up is taken to the new message, and so is one who comes back when none of the rows
  // that they had read is left.
  const newest = rows.at(-1);
  useAnnounced(newest);
  const before = useRef(rows);
  useEffect(() => {
    // One that arrives, or fails, finds its writer further up again. What is on its way has its later id at the end.
    const isShown = ({ message }: RowModel) => message.id.endsWith(newest?.message.id ?? '');
    const isLeftBehind = rows[0]?.message.createdAt > (before.current.at(-1)?.message.createdAt ?? '~');
    if (isLeftBehind || (newest?.own && !before.current.findLast(isShown)))
      list.current?.scrollToEnd({ animated: false });
    before.current = rows;
  }, [rows, newest]);

  return (
    <List
      chat
      ref={list}
      items={rows}
      keyOf={keyOf}
      renderItem={renderItem}
      estimatedHeight={80}
      paddingBottom={16}
      onStartNear={onOlder}
    />
  );
}
