import { useRouter } from 'expo-router';
import { type ReactNode, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAction } from '@/core/action';
import { request } from '@/core/api';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { useRemote } from '@/core/data/remote';
import { mediaUrl } from '@/core/mediaUrls';
import { announceAudienceChanged, onAudienceChanged } from '@/core/posting/postEvents';
import { shownName } from '@/core/shownName';
import { usePolling } from '@/core/time/whileShown';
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
import type { FriendsAction, FriendsList } from '../profile';

const PATH = '/api/mobile/friends';
const REFRESH_EVERY = 15_000;

type Friend = FriendsList['friends'][number];

const idOf = ({ id }: Friend) => id;

/** One's own friends and inner circle, the people one has blocked, and a public figure's friend code. */
export function Friends() {
  const { copy } = useCopy();
  const { data, loading, error: loadError, reload, refresh } = useRemote<FriendsList>(PATH);
  const { busy, error: actionError, run, setError } = useAction();
  useRefreshWhenShown(refresh);
  usePolling(refresh, REFRESH_EVERY, { atOnce: false });
  useEffect(() => onAudienceChanged(refresh), [refresh]);

  const send = (body: FriendsAction, fallback?: string) =>
    run(
      async () => {
        await request(PATH, { method: 'POST', body, again: true });
        if (body.action !== 'rotateFriendCode') announceAudienceChanged();
        await reload();
      },
      { fallback },
    );
  const tryAgain = copy('Try again.', 'جرّب مرة ثانية.');
  const star = ({ id, starred }: Friend) => send({ action: starred ? 'unstar' : 'star', userId: id });
  const unblock = (userId: string) => send({ action: 'unblock', userId }, tryAgain);
  const rotateFriendCode = () => send({ action: 'rotateFriendCode' }, tryAgain);

  function retry() {
    setError(null);
    void reload();
  }

  const renderFriend = ({ item: friend }: { item: Friend }) => {
    const name = shownName(friend);
    return (
      <PersonRow
        name={name}
        handle={friend.username || friend.id}
        avatar={<ZuiAvatar name={name} imageUri={mediaUrl(friend.avatarUrl)} />}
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

  const blocked = !data?.blocked?.length ? null : (
    <View>
      <Text role="heading" size={15} weight="bold" tone="quiet" style={styles.heading}>
        {copy('Blocked people', 'المحظورين')}
      </Text>
      {data.blocked.map(({ id, name }) => (
        <PersonRow key={id} name={name || copy('Blocked account', 'حساب محظور')} handle={id}>
          <Action quiet label={copy('Unblock', 'فك الحظر')} disabled={busy} onPress={() => unblock(id)} />
        </PersonRow>
      ))}
    </View>
  );

  const error = loadError ?? actionError;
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
        footer={blocked}
        paddingBottom={24}
      />
    </Page>
  );
}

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

interface PersonRowProps {
  name: string;
  handle: string;
  avatar?: ReactNode;
  children: ReactNode;
}

function PersonRow({ name, handle, avatar, children }: PersonRowProps) {
  const router = useRouter();
  const openCard = () => router.push({ pathname: '/profile-card/[handle]', params: { handle } });
  return (
    <TapSubject value={handle}>
      <View role="group" aria-label={name} style={styles.row}>
        <Tap role="button" label={name} onPress={openCard} style={styles.person}>
          {avatar}
          <Text size={16} weight="semibold" tone="fg" numberOfLines={1} style={styles.name}>
            {name}
          </Text>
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
  name: { flexShrink: 1 },
});
