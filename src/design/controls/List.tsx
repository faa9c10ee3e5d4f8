import { LegendList, type LegendListRef } from '@legendapp/list/react-native';
import { type ReactElement, type ReactNode, type Ref, useCallback, useRef } from 'react';
import { type NativeScrollEvent, type NativeSyntheticEvent, View, type ViewProps } from 'react-native';

export type ListRef = LegendListRef;
export type ListScroll = NativeSyntheticEvent<NativeScrollEvent>;

export interface ListProps<Item> extends Pick<ViewProps, 'onTouchMove' | 'onTouchEnd' | 'onTouchCancel'> {
  ref?: Ref<ListRef>;
  items: readonly Item[];
  keyOf(item: Item): string;
  estimatedHeight: number;
  /** A stable function: another one draws every row again. */
  renderItem(props: { item: Item; index: number }): ReactNode;
  header?: ReactElement;
  estimatedHeaderHeight?: number;
  footer?: ReactElement | null;
  empty?: ReactElement | null;
  paddingBottom: number;
  /** Within 0.6 of the visible height; may repeat. */
  onEndNear?(): void;
  onDrag?(): void;
  onScroll?(event: ListScroll): void;
}

const AT_TOP = 2;
const phoneOnly = { keyboardDismissMode: 'on-drag', overScrollMode: 'never' } as const;

/**
 * A long list of posts that mounts only the rows around the window. What arrives in front never moves the reader,
 * except at the very top, where it is to be seen.
 */
export function List<Item>({
  ref,
  items,
  keyOf,
  estimatedHeight,
  header,
  estimatedHeaderHeight,
  footer,
  empty,
  paddingBottom,
  onEndNear,
  onDrag,
  onScroll,
  renderItem,
  ...touches
}: ListProps<Item>) {
  const offset = useRef(0);
  const keepsPlace = useCallback(() => offset.current > AT_TOP, []);
  return (
    <View {...touches} style={{ flex: 1 }}>
      <LegendList
        {...phoneOnly}
        ref={ref}
        renderItem={renderItem}
        data={items}
        keyExtractor={keyOf}
        // Each row is a type of its own: the average height of a type has fractions, which browsers cannot scroll by.
        getItemType={keyOf}
        // Recycled rows report no height.
        recycleItems={false}
        drawDistance={450}
        estimatedItemSize={estimatedHeight}
        estimatedHeaderSize={estimatedHeaderHeight}
        maintainVisibleContentPosition={{ data: true, size: true, shouldRestorePosition: keepsPlace }}
        ListHeaderComponent={header}
        ListFooterComponent={footer}
        ListEmptyComponent={empty}
        contentContainerStyle={{ paddingBottom }}
        onEndReached={onEndNear}
        onEndReachedThreshold={0.6}
        onUserScroll={onDrag}
        onScroll={(event) => {
          offset.current = event.nativeEvent.contentOffset.y;
          onScroll?.(event as ListScroll);
        }}
        scrollEventThrottle={16}
        showsVerticalScrollIndicator={false}
        style={{ flex: 1 }}
      />
    </View>
  );
}
