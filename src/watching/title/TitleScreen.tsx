/*
 * Loads the document of one title and lays out its picture, tracking controls, text, places to
 * watch, cast and, for a show, seasons. The parts keep no copy of what they change: they call
 * `change`, which sends an action and then reloads the document, and they redraw from the result.
 * An action that fails is kept in `failed`, so that the notice can send it again. The scroll
 * handler feeds the rest: the offset for `scrollBy`, the closing of menus, and the bar behind the
 * back button.
 */
import { useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAction } from '@/core/action';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { useRemote } from '@/core/data/remote';
import { useLatest } from '@/core/latest';
import { useGoBack } from '@/core/shell/goBack';
import { ScrollBy } from '@/design/controls/heldInPlace';
import { Icon } from '@/design/controls/Icon';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Glide } from '@/platform/motion/animated';
import { Tap } from '@/platform/touch/tap';
import { Cast } from './Cast';
import { HERO_HEIGHT, Hero } from './Hero';
import { Seasons } from './Seasons';
import { sendTitleAction } from './sendAction';
import { type OpenMenu, TrackingRow } from './TrackingRow';
import { type ChangeTitle, type TitleAction, type TitleDocument, titlePath } from './titleDocument';
import { WhereToWatch } from './WhereToWatch';

/**
 * Room below the top inset for the back button: 8 above it, 44 for itself and 8 under it.
 */
const BAR_HEIGHT = 60;

/** One film or show, and all that the reader keeps about it. */
export function TitleScreen({ kind, id }: { kind: string; id: string }) {
  const { token } = useZuiTheme();
  const insets = useSafeAreaInsets();
  const goBack = useGoBack();
  // Both the address the document is read from and the one that actions are sent to.
  const endpoint = titlePath(kind, id);
  const { data, error, loading, reload, refresh } = useRemote<TitleDocument>(endpoint);
  // Another device may have gone on with the show.
  useRefreshWhenShown(refresh);
  // `refusal` is the message of the last action, while `error` above is that of the load.
  const { busy, error: refusal, run, setError } = useAction();
  // Held here and not in the row, because scrolling the page has to close the menu.
  const [menu, setMenu] = useState<OpenMenu>(null);
  const isShow = kind === 'show';
  // A failed load goes before a failed action. `retry` keeps the same order, so its button repeats
  // what the notice speaks of.
  const failure = error ?? refusal;
  const barHeight = insets.top + BAR_HEIGHT;
  /** Whether the page has come up under the back button, which would lie on its text. */
  const [underBar, setUnderBar] = useState(false);

  const page = useRef<ScrollView>(null);
  // A ref, since an offset that changes with each scroll event should not render the page.
  const scrolled = useRef(0);
  // Turns a distance into the absolute offset that `scrollTo` wants: from 900, a distance of -300
  // leads to 600. It does not animate, as a glide would show the very shift it is there to hide.
  const scrollBy = useLatest((distance: number) =>
    page.current?.scrollTo({ y: scrolled.current + distance, animated: false }),
  );

  // Outlives a later success, but is read just by `retry`, which is offered while a message
  // stands.
  const failed = useRef<TitleAction>(null);
  // Returns the result of `run`, which `Episodes` awaits and compares with 'failed'; the other
  // callers ignore it and rely on the notice.
  const change: ChangeTitle = (body) =>
    run(
      async () => {
        // The order matters: a document read before the action has arrived would bring back the
        // old state.
        await sendTitleAction(endpoint, body);
        await reload();
      },
      {
        fallback: 'Please try again.',
        // The menus stay open to the next choice, which waits its turn.
        setting: body.action,
        // Keeps the body along with its message, so a rating of 8 that failed is sent again as 8.
        onError(message) {
          failed.current = body;
          setError(message);
        },
      },
    );
  // Clears the old refusal first, so it does not stand there during the new try. After a failed
  // load it just reloads and does not repeat a kept action.
  const retry = () => {
    setError(null);
    return error || !failed.current ? reload() : change(failed.current);
  };

  // Has two places that exclude each other: under the bar while there is no document, and below
  // the scroll view once there is one.
  const failureNotice = !!failure && <Notice message={failure} retry={retry} />;

  // The bar and the back button come after the scroll view, and so lie over it. The bar takes no
  // touches, since it covers the top of the page even while it is transparent.
  return (
    <View style={[styles.fill, { backgroundColor: token('bg') }]}>
      <ScrollView
        ref={page}
        showsVerticalScrollIndicator={false}
        onScroll={({ nativeEvent }) => {
          // Stored before the test two lines down, which reads it.
          scrolled.current = nativeEvent.contentOffset.y;
          // An open menu was fitted to where its pill stood in the window, which no longer holds
          // once the page moves.
          setMenu(null);
          // With a top inset of 47 the bar is 107 high and appears beyond 380 - 107 = 273, where
          // the foot of the picture passes under the bar's lower edge.
          setUnderBar(scrolled.current > HERO_HEIGHT - barHeight);
        }}
        scrollEventThrottle={16}
        contentContainerStyle={{ paddingBottom: insets.bottom + 40 }}
      >
        {loading && !data && <Loading kind="profile" />}
        {!data && <View style={{ paddingTop: barHeight }}>{failureNotice}</View>}
        {data?.title && (
          <>
            <Hero title={data.title} isShow={isShow} />
            <View style={styles.body}>
              <TrackingRow
                isShow={isShow}
                state={data.state}
                busy={busy}
                change={change}
                menu={menu}
                onMenu={setMenu}
              />
              {!!data.title.overview && (
                <Text size={18} tone="fg" style={styles.overview}>
                  {data.title.overview}
                </Text>
              )}
              <WhereToWatch
                availability={data.availability ?? {}}
                selected={data.state.watchSource}
                busy={busy}
                onChoose={(source) => change({ action: 'source', source })}
              />
              {!!data.title.cast?.length && <Cast cast={data.title.cast} />}
              {isShow && (
                <ScrollBy value={scrollBy}>
                  <Seasons
                    endpoint={endpoint}
                    showName={data.title.name}
                    seasons={data.title.seasons ?? []}
                    autoMark={data.autoMarkPrevious}
                    busy={busy}
                    refusal={refusal}
                    change={change}
                  />
                </ScrollBy>
              )}
            </View>
          </>
        )}
      </ScrollView>
      {/* Outside the scroll: whoever is far down among the episodes must see that a mark failed. And below it, where it
          moves no other season under the finger that tries again. */}
      {!!data && failureNotice && <View style={{ paddingBottom: insets.bottom }}>{failureNotice}</View>}
      <Glide
        to={{ opacity: underBar ? 1 : 0 }}
        duration={200}
        style={[
          styles.bar,
          { height: barHeight, backgroundColor: token('bg'), borderColor: token('border') },
        ]}
      />
      <Tap role="button" label="Back" onPress={goBack} style={[styles.back, { top: insets.top + 8 }]}>
        <Icon name="chevron-back" size={24} color="#FFFFFF" />
      </Tap>
    </View>
  );
}

/**
 * The body's side padding of 20 is repeated elsewhere: as -20 in the cast's row and as
 * `PAGE_SIDES`, both sides together, in the tracking row. They have to change together.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  /** Has room for the longest menu, however little is known of the title. */
  body: { minHeight: 570, paddingHorizontal: 20, paddingTop: 20 },
  bar: { position: 'absolute', top: 0, left: 0, right: 0, borderBottomWidth: 1, pointerEvents: 'none' },
  overview: { marginTop: 20, lineHeight: 26 },
  back: {
    position: 'absolute',
    start: 16,
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(24,22,24,0.55)',
  },
});
