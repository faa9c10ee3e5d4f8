/*
 * Draws a bar with a two-way switch and beneath it either the notifications or the conversations.
 * The state of the notifications comes from one useInbox call in InboxScreen and is handed down,
 * so it outlives a switch to the other pane, and the bar's button, the error notice and the list
 * all work with the same state.
 */
import { useCallback, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useSeeingNews } from '@/core/news/useNews';
import { useGoBack } from '@/core/shell/goBack';
import { Action } from '@/design/controls/Action';
import { BarButton, ShellBar } from '@/design/controls/bars';
import { List } from '@/design/controls/List';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { Refresh } from '@/design/controls/Refresh';
import { ZuiSegmented } from '@/design/controls/Segmented';
import { useCopy } from '@/design/copy';
import { Empty } from '@/design/states/Empty';
import { isDarkLook, useZuiTheme } from '@/design/theme';
import { MessagesPane } from '@/messages/list/MessagesPane';
import { useInWords } from '@/platform/text/labelWords';
import { useScreenTitle } from '@/platform/text/screenTitle';
import { TapSubject } from '@/platform/touch/secondTap';
import { StatusBar } from '@/platform/views/statusBar';
import type { InboxEntry } from './listing';
import { NotificationRow } from './NotificationRow';
import { type Inbox, useInbox } from './useInbox';

/**
 * The order counts: the switch deals in indexes, and showsMessages is turned into 0 or 1 and back.
 */
const PANES = ['Notifications', 'Messages'];
/**
 * Comes on top of the bottom inset, so that the last row can be scrolled clear of the dock: an
 * inset of 34 gives a padding of 134. It is added on a screen of its own too.
 */
const DOCK_ROOM = 100;

const idOf = ({ item }: InboxEntry) => item.id;

/** Notifications and conversations under one bar: the home shell's second tab, or a screen of its own. */
export function InboxScreen({ standalone = false }: { standalone?: boolean }) {
  const theme = useZuiTheme();
  const insets = useSafeAreaInsets();
  const goBack = useGoBack();
  const inbox = useInbox();
  // In the home shell the dock says it.
  useScreenTitle(useInWords(standalone ? 'Inbox' : undefined));
  const [showsMessages, setShowsMessages] = useState(false);
  // Held here because the button that opens the picker sits in the bar, while MessagesPane gets
  // the state and the means to change it.
  const [pickerOpen, setPickerOpen] = useState(false);

  const back = <BarButton icon="chevron-back" label="Back" onPress={goBack} />;
  // The conversations tell by themselves when they cannot be loaded, and mostly for the same reason.
  const error = (!showsMessages && inbox.loadError) || inbox.error;
  // Trails the bar over the notifications. Over the conversations "New chat" takes that place and
  // this button moves to the leading side, except on a screen of its own, where "Back" stands
  // there and this one is left out.
  const markRead = (
    <BarButton icon="checkmark" label="Mark all read" busy={inbox.markingRead} onPress={inbox.markAllRead} />
  );
  const newChat = <BarButton icon="add" label="New chat" onPress={() => setPickerOpen(true)} />;
  return (
    <View style={[styles.screen, { backgroundColor: theme.token('bg'), paddingTop: insets.top }]}>
      {standalone && <StatusBar style={isDarkLook(theme.look) ? 'light' : 'dark'} />}
      <ShellBar
        leading={standalone ? back : showsMessages && markRead}
        center={
          <View style={styles.panes}>
            <ZuiSegmented
              capsule
              options={PANES}
              selected={Number(showsMessages)}
              onChange={(pane) => setShowsMessages(pane === 1)}
            />
          </View>
        }
        trailing={showsMessages ? newChat : markRead}
      />
      {!!error && <Notice message={error} retry={inbox.retry} />}
      {/* A failure that is told above it moves the list. */}
      <TapSubject value={`${error}`}>
        {showsMessages ? (
          <MessagesPane pickerOpen={pickerOpen} onPickerChange={setPickerOpen} />
        ) : (
          <Notifications inbox={inbox} />
        )}
      </TapSubject>
    </View>
  );
}

function Notifications({ inbox }: { inbox: Inbox }) {
  const insets = useSafeAreaInsets();
  const { copy } = useCopy();
  const { now, respondingId, failedId, failure, respond } = inbox;
  // Called in this pane and not in the screen, so it is in force only while the notifications are
  // shown.
  useSeeingNews();
  // The dependencies are all that a row draws besides its entry. Leaving one out would keep an old
  // function, and rows would go on showing an old age or answer. Only the row that failed gets the
  // failure; the others get null, so their props stay the same.
  const renderItem = useCallback(
    ({ item: entry }: { item: InboxEntry }) => (
      <NotificationRow
        {...entry}
        {...{ now, respondingId }}
        failure={entry.item.id === failedId ? failure : null}
        onRespond={respond}
      />
    ),
    [now, respondingId, failedId, failure, respond],
  );
  // While earlier ones load, the footer shows the spinner instead of this button, so it cannot be
  // pressed a second time.
  const earlier = !inbox.hasEarlier ? null : (
    <View style={styles.earlier}>
      <Action
        quiet
        label={copy('Load earlier notifications', 'حمّل التنبيهات الأقدم')}
        onPress={inbox.loadEarlier}
      />
    </View>
  );
  // With no entries, loading is asked first, then the error: a failed load leaves the list blank,
  // because the notice above already tells it. "All caught up" is said only when neither holds.
  return (
    <List
      items={inbox.entries}
      keyOf={idOf}
      estimatedHeight={68}
      renderItem={renderItem}
      empty={
        inbox.loading ? (
          <Loading />
        ) : inbox.loadError ? null : (
          <Empty figure="inbox" message="You're all caught up." />
        )
      }
      footer={inbox.loadingEarlier ? <Loading kind="inline" /> : earlier}
      paddingBottom={insets.bottom + DOCK_ROOM}
      refreshControl={<Refresh refreshing={inbox.reloading} onRefresh={inbox.pullToRefresh} />}
    />
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  panes: { width: '100%', maxWidth: 212 },
  earlier: { alignItems: 'center', padding: 16 },
});
