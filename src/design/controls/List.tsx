import { LegendList, type LegendListRef } from '@legendapp/list/react-native';
import {
  type ReactElement,
  type ReactNode,
  type Ref,
  useCallback,
  useContext,
  useEffect,
  useImperativeHandle,
  useRef,
} from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  type RefreshControlProps,
  View,
  type ViewProps,
} from 'react-native';
import { useLatest } from '@/core/latest';
import { usePainted, WithOthers } from '@/core/shell/firstFrame';
import { clearAbove, LIST_SCROLLING } from '@/platform/touch/listScrolling';
import { aroundList } from '@/platform/touch/refreshControl';
import { Concerned, TapSubject, useRows } from '@/platform/touch/secondTap';
import { beneath } from '@/platform/window/beneath';

export type ListRef = LegendListRef;
export type ListScroll = NativeSyntheticEvent<NativeScrollEvent>;

export interface ListProps<Item> extends Pick<ViewProps, 'onTouchMove' | 'onTouchEnd' | 'onTouchCancel'> {
  ref?: Ref<ListRef>;
  items: readonly Item[];
  keyOf(item: Item): string;
  estimatedHeight: number;
  /** In the first frame the others only take room, so that the reader sees the first row sooner. */
  firstRowAlone?: boolean;
  /** For a chat, oldest item first: opens at the end, and follows what arrives there unless the reader is away. */
  chat?: boolean;
  /** A stable function: another one draws every row again. */
  renderItem(props: { item: Item; index: number }): ReactNode;
  header?: ReactElement | null;
  estimatedHeaderHeight?: number;
  footer?: ReactElement | null;
  empty?: ReactElement | null;
  paddingBottom?: number;
  refreshControl?: ReactElement<RefreshControlProps>;
  /** An `Overlay` of its screen lies over it. */
  covered?: boolean;
  /** Within 0.6 of the visible height; may repeat. */
  onEndNear?(): void;
  /** The same at the start, where a chat loads its older messages. */
  onStartNear?(): void;
  onDrag?(): void;
  onScroll?(event: ListScroll): void;
  onScrollBeginDrag?(): void;
  onScrollEndDrag?(): void;
}

interface Resized {
  itemKey: string;
  size: number;
  previous: number;
}

const AT_TOP = 2;
/** How far beyond the window rows are drawn. */
const DRAWN_AHEAD = 450;
const fromTheEnd = { alignItemsAtEnd: true, initialScrollAtEnd: true, maintainScrollAtEnd: true };

/**
 * A long list that mounts only the rows around the window. What arrives in front never moves the reader,
 * except at the very top of a list that is no chat, where it is to be seen.
 */
export function List<Item>({
  ref,
  items,
  keyOf,
  estimatedHeight,
  firstRowAlone = false,
  chat = false,
  header,
  estimatedHeaderHeight,
  footer,
  empty,
  paddingBottom,
  refreshControl,
  covered = false,
  onEndNear,
  onStartNear,
  onDrag,
  onScroll,
  onScrollBeginDrag,
  onScrollEndDrag,
  renderItem,
  ...touches
}: ListProps<Item>) {
  const box = useRef<View>(null);
  const list = useRef<ListRef>(null);
  useImperativeHandle(ref, () => list.current!, []);
  const offset = useRef(0);
  const keepsPlace = useCallback(() => chat || offset.current > AT_TOP, [chat]);
  // Behind another tab or screen every row measures nothing. All would fit, so all would be drawn, and page after
  // page be loaded.
  const keepHeightWhileHidden = useCallback(({ itemKey, size, previous }: Resized) => {
    if (size > 0 || box.current?.getBoundingClientRect().width !== 0) return;
    list.current?.setItemSize(itemKey, { height: previous, width: 0 });
  }, []);
  const painted = usePainted(firstRowAlone);
  useEffect(() => {
    // Where no row then changes its height, the list would look only at the next scroll for more to draw.
    if (firstRowAlone && painted) list.current?.reportContentInset();
  }, [firstRowAlone, painted]);
  const around = useContext(Concerned);
  const newestKey = useLatest(keyOf);
  const renderRow = useCallback(
    (row: { item: Item; index: number }) =>
      painted || row.index === 0 ? (
        <TapSubject value={newestKey(row.item)}>{renderItem(row)}</TapSubject>
      ) : (
        <View style={{ height: estimatedHeight }} />
      ),
    [renderItem, newestKey, painted, estimatedHeight],
  );
  return aroundList(
    refreshControl,
    <View {...touches} {...beneath(covered)} ref={box} style={{ flex: 1 }}>
      <Concerned value={useRows(items.map(keyOf))}>
        <WithOthers value={painted}>
          <LegendList
            {...LIST_SCROLLING}
            {...(chat && fromTheEnd)}
            ref={list}
            renderItem={renderRow}
            data={items}
            // By itself the list draws a row again only when its item changes.
            extraData={renderRow}
            keyExtractor={keyOf}
            // Each row is a type of its own: the average height of a type has fractions, which browsers cannot scroll by.
            getItemType={keyOf}
            // Recycled rows report no height.
            recycleItems={false}
            drawDistance={painted ? DRAWN_AHEAD : 0}
            estimatedItemSize={estimatedHeight}
            estimatedHeaderSize={estimatedHeaderHeight}
            onItemSizeChanged={keepHeightWhileHidden}
            maintainVisibleContentPosition={{ data: true, size: true, shouldRestorePosition: keepsPlace }}
            // It stands above them, and rests for none.
            ListHeaderComponent={header && <Concerned value={around}>{header}</Concerned>}
            ListFooterComponent={
              footer && (
                <TapSubject moves value={`${items.length}`}>
                  {footer}
                </TapSubject>
              )
            }
            ListEmptyComponent={empty}
            contentContainerStyle={{ paddingBottom }}
            onEndReached={onEndNear}
            onEndReachedThreshold={0.6}
            onStartReached={onStartNear}
            onStartReachedThreshold={0.6}
            refreshControl={refreshControl}
            onUserScroll={onDrag}
            // Together, for the browser's list does not know the first.
            {...{ onScrollBeginDrag, onScrollEndDrag }}
            onScroll={(event) => {
              offset.current = event.nativeEvent.contentOffset.y;
              onScroll?.(event as ListScroll);
            }}
            scrollEventThrottle={16}
            showsVerticalScrollIndicator={false}
            style={{ flex: 1, ...clearAbove(paddingBottom) }}
          />
        </WithOthers>
      </Concerned>
    </View>,
  );
}
