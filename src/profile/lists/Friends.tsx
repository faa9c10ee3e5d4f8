/*
 * Loads one answer holding friends and blocked accounts, draws it as a single list and posts
 * changes back. Each change passes through `send`, which posts it and then reloads, so rows redraw
 * from the server's answer and not from a local edit. One busy flag and one action error serve all
 * rows, and `latest` decides whether that error appears in a person's row or above the list.
 * Blocked rows may come from a kept copy, while their buttons still follow the newest data.
 */
import { useRouter } from 'expo-router';
import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAction } from '@/core/action';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { useRemote } from '@/core/data/remote';
import { mediaUrl } from '@/core/mediaUrls';
import { announceAudienceChanged, onAudienceChanged } from '@/core/posting/postEvents';
import { shownName } from '@/core/shownName';
import { usePolling, useWhenLeft } from '@/core/time/whileShown';
import { Action } from '@/design/controls/Action';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { List } from '@/design/controls/List';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { Page } from '@/design/controls/Page';
import { PlainText } from '@/design/controls/PlainText';
import { useCopy } from '@/design/copy';
import { Empty } from '@/design/states/Empty';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { TapSubject } from '@/platform/touch/secondTap';
import { Tap } from '@/platform/touch/tap';
import { FRIENDS_PATH, type FriendsAction, type FriendsList } from '../profile';
import { sendFriendsAction } from '../sendAction';

const REFRESH_EVERY = 15_000;

type Friend = FriendsList['friends'][number];

const idOf = ({ id }: Friend) => id;

/** One's own friends and inner circle, the people one has blocked, and a public figure's friend code. */
export function Friends() {
  const { copy } = useCopy();
  const { data, loading, error: loadError, reload, refresh } = useRemote<FriendsList>(FRIENDS_PATH);
  const { busy, error: actionError, run, setError } = useAction();
  /** Whom the last action was about: their row tells why it failed, for a notice above would move them all. */
  const [latest, setLatest] = useState<string>();
  /** Whoever is unblocked keeps their place, or the next tap would unblock somebody else. */
  const [held, hold] = useState<FriendsList['blocked']>();
  // Once the kept copy is dropped, `blocked` falls back to the loaded list, and accounts unblocked
  // earlier vanish from it.
  useWhenLeft(() => hold(undefined));
  useRefreshWhenShown(refresh);
  usePolling(refresh, REFRESH_EVERY, { atOnce: false });
  // The arrow returns what `onAudienceChanged` gives back, which React takes as the effect's
  // cleanup. With braces and no `return`, that result would be lost.
  useEffect(() => onAudienceChanged(refresh), [refresh]);

  // `latest` is set before the request so that a failure already has its row. A throw from the
  // request skips both the announcement and the reload, which leaves the shown list as it was.
  const send = (body: FriendsAction, fallback?: string) =>
    run(
      async () => {
        // Changing the friend code concerns no person, so `latest` becomes undefined and a failure
        // goes to the notice above the list.
        setLatest('userId' in body ? body.userId : undefined);
        await sendFriendsAction(body);
        if (body.action !== 'rotateFriendCode') announceAudienceChanged();
        await reload();
      },
      { fallback },
    );
  const tryAgain = copy('Try again.', 'جرّب مرة ثانية.');
  // The wanted state is named outright from the row as last loaded: a starred friend sends
  // 'unstar', never a bare toggle.
  const star = ({ id, starred }: Friend) => send({ action: starred ? 'unstar' : 'star', userId: id });
  // The kept copy wins over loaded data. With A, B and C blocked, unblocking A reloads `data` as B
  // and C, but the rows stay A, B, C and no button moves under the finger.
  const blocked = held ?? data?.blocked ?? [];
  const unblock = (userId: string) => {
    // Kept before sending, since the reload inside `send` shortens the loaded list. A second
    // unblock stores the same copy again, so people unblocked earlier stay in place too.
    hold(blocked);
    return send({ action: 'unblock', userId }, tryAgain);
  };
  const failureOf = (id: string) => (id === latest ? actionError : null);
  const rotateFriendCode = () => send({ action: 'rotateFriendCode' }, tryAgain);

  // The notice can show either a load error or an action error. Reloading concerns only the
  // former, so the latter is cleared by hand.
  function retry() {
    setError(null);
    void reload();
  }

  // `||` makes an empty username fall back to the id, as null does, so the card always gets a
  // usable handle. The star button needs `circleOn`; without it the row has no action.
  const renderFriend = ({ item: friend }: { item: Friend }) => {
    const name = shownName(friend);
    return (
      <PersonRow
        name={name}
        username={friend.username}
        handle={friend.username || friend.id}
        avatar={<ZuiAvatar name={name} imageUri={mediaUrl(friend.avatarUrl)} />}
        failure={failureOf(friend.id)}
      >
        {data?.circleOn && (
          <Action
            quiet
            label={friend.starred ? 'Unstar' : 'Star'}
            disabled={busy}
            onPress={() => star(friend)}
          />
        )}
      </PersonRow>
    );
  };

  const renderBlocked = ({ id, name }: (typeof blocked)[number]) => {
    // Asked of the loaded data, not of the kept copy: a person who is only in the copy has been
    // unblocked, and their button turns into a disabled "Unblocked".
    const isBlocked = data?.blocked?.some((each) => each.id === id);
    return (
      <PersonRow
        key={id}
        name={name || copy('Blocked account', 'حساب محظور')}
        handle={id}
        failure={failureOf(id)}
      >
        <Action
          quiet
          label={isBlocked ? copy('Unblock', 'فك الحظر') : copy('Unblocked', 'انفك الحظر')}
          disabled={busy || !isBlocked}
          onPress={() => unblock(id)}
        />
      </PersonRow>
    );
  };

  // A load error comes first. An action error shows here only when it belongs to nobody: a failed
  // unstar appears in that friend's row, a failed code change appears here.
  const error = loadError ?? (latest ? null : actionError);
  // An empty friends list has three readings: still loading, failed, or really empty. After a
  // failed load the slot stays blank, because the notice already explains it and "will appear
  // here" would mislead.
  return (
    <Page title={copy('Friends', 'الأصدقاء')}>
      {data?.isPublicFigure && !!data.friendCode && (
        <FriendCode code={data.friendCode} busy={busy} rotate={rotateFriendCode} />
      )}
      <List
        items={data?.friends ?? []}
        keyOf={idOf}
        estimatedHeight={64}
        renderItem={renderFriend}
        header={error ? <Notice message={error} retry={retry} /> : null}
        empty={
          loading ? (
            <Loading />
          ) : loadError ? null : (
            <Empty figure="inbox" message="The people you share with will appear here." />
          )
        }
        footer={
          blocked.length === 0 ? null : (
            <View>
              <Text role="heading" size={15} weight="bold" tone="quiet" style={styles.heading}>
                {copy('Blocked people', 'المحظورين')}
              </Text>
              {blocked.map(renderBlocked)}
            </View>
          )
        }
        paddingBottom={24}
      />
    </Page>
  );
}

/**
 * Holds no state of its own. `busy` is the page's shared flag, so the code cannot be changed while
 * another action runs.
 */
function FriendCode({ code, busy, rotate }: { code: string; busy: boolean; rotate(): void }) {
  const { token } = useZuiTheme();
  const { copy } = useCopy();
  return (
    <View style={[styles.code, { backgroundColor: token('bg2'), borderColor: token('border') }]}>
      <Text size={13} tone="quiet">
        {copy('Your Public Figure Friend Code', 'كود الصداقة الخاص بك')}
      </Text>
      {/* To be selected and copied, which no `Text` can be. */}
      <PlainText selectable style={{ fontSize: 24, fontWeight: '700', color: token('fg') }}>
        {code}
      </PlainText>
      <Action label={copy('Rotate', 'تغيير')} disabled={busy} onPress={rotate} />
    </View>
  );
}

/**
 * `handle` is both the route parameter and the value given to `TapSubject`. `failure` takes the
 * place of the username line while it is set.
 */
interface PersonRowProps {
  name: string;
  username?: string | null;
  handle: string;
  avatar?: ReactNode;
  failure: string | null;
  children: ReactNode;
}

/**
 * The action in `children` sits beside the inner `Tap` and not within it, so pressing Star or
 * Unblock does not also open the card.
 */
function PersonRow({ name, username, handle, avatar, failure, children }: PersonRowProps) {
  const router = useRouter();
  const openCard = () => router.push({ pathname: '/profile-card/[handle]', params: { handle } });
  return (
    <TapSubject value={handle}>
      <View role="group" aria-label={name} style={styles.row}>
        <Tap role="button" label={name} onPress={openCard} style={styles.person}>
          {avatar}
          <View style={styles.name}>
            <Text size={16} weight="semibold" tone="fg" numberOfLines={1}>
              {name}
            </Text>
            {failure ? (
              <Text aria-live="polite" size={12} tone="danger-ink">
                {failure}
              </Text>
            ) : (
              !!username && <Text size={12} tone="quiet">{`@${username}`}</Text>
            )}
          </View>
        </Tap>
        {children}
      </View>
    </TapSubject>
  );
}

const styles = StyleSheet.create({
  code: { margin: 16, padding: 16, gap: 8, alignItems: 'center', borderRadius: 18, borderWidth: 1 },
  heading: { alignSelf: 'flex-start', paddingHorizontal: 16, paddingTop: 24, paddingBottom: 4 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 16, paddingVertical: 10 },
  person: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 44 },
  name: { flexShrink: 1, alignItems: 'flex-start' },
});
