/*
 * Loads one profile and decides what its screen shows: a loading or failure page while there is no
 * data, a bare notice for an obscured profile, or the header above the list of posts. The same
 * remote answer feeds the rows and the actions, and the actions also get the rows' `reset`, so
 * these hooks must run in that order. One `sheet` value holds which of three sheets is open, so
 * two of them never show together, while the friend code prompt follows the actions. The early
 * returns stand below the hooks, and a new hook has to go above them.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useFeatureFlags } from '@/core/data/features';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { useRemote } from '@/core/data/remote';
import { sendingKey } from '@/core/outgoing/key';
import { onAudienceChanged } from '@/core/posting/postEvents';
import { addMemorialAvatar, MemorialCards } from '@/core/seals';
import { useSession } from '@/core/session';
import { useWhileShown } from '@/core/time/whileShown';
import { Action } from '@/design/controls/Action';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { Page } from '@/design/controls/Page';
import { CardLibrary } from '@/post/card/door';
import { AccountInfoCard } from './AccountInfoCard';
import { FriendCodePrompt } from './FriendCodePrompt';
import { ProfileHeader } from './header/ProfileHeader';
import { PostList } from './PostList';
import { ProfileStatus } from './ProfileStatus';
import { type Profile, type ProfileAnswer, profilePath } from './profile';
import { sendProfileAction } from './sendAction';
import { useOwnWords } from './useOwnWords';
import { useProfileActions } from './useProfileActions';
import { hearProfile, useProfileRows } from './useProfileRows';

/** One person above their posts. The handle is a username, a user id or "me". */
export function ProfileScreen({ handle }: { handle: string }) {
  const { userId } = useSession();
  const words = useOwnWords();
  const insets = useSafeAreaInsets();
  const flags = useFeatureFlags();
  const path = profilePath(handle);
  // Judged by the handle alone, since it is needed before an answer is there. Somebody's own
  // username does not count here; what depends on ownership further down uses `profile.isOwn` from
  // the answer.
  const isOwn = handle === 'me' || handle === userId;
  // Passed only for one's own profile and with a known user id. Opening by `me` and by one's own
  // id give the same pair, although their paths differ.
  const offline = isOwn && userId ? { userId, name: 'profile-me' } : undefined;
  const remote = useRemote<ProfileAnswer>(path, hearProfile, offline);
  const posts = useProfileRows(path, remote);
  const actions = useProfileActions(handle, remote, posts.pages.reset);
  const [sheet, setSheet] = useState<'status' | 'about' | 'cards' | null>(null);
  const closeSheet = () => setSheet(null);
  const profile = remote.data?.profile;

  // Taken out so that the callback below depends on this function and not on the whole `remote`
  // object.
  const { refresh } = remote;
  useRefreshWhenShown(refresh);
  // Somebody who was removed here on a slow line, before their profile was left and opened again.
  useWhileShown(useCallback(() => onAudienceChanged(refresh), [refresh]));
  useVisit(profile);
  // Null for everybody who has no memorial, and also until the profile is loaded. The effect hands
  // back what `addMemorialAvatar` returns, which React takes as the cleanup for a changed avatar
  // or a closed screen.
  const mourned = profile?.memorial ? profile.avatarUrl : null;
  useEffect(() => addMemorialAvatar(mourned), [mourned]);

  // Asks for data, not for the lack of an error: when a later refresh fails, the profile already
  // held stays on screen and the failure shows in its header.
  if (!profile) {
    return (
      <Page title="Profile">
        {remote.error ? <Notice message={remote.error} retry={remote.reload} /> : <Loading kind="profile" />}
      </Page>
    );
  }
  // An action's error takes the place of the usual message, so that a failed unblocking is seen.
  // Neither the header nor the list is drawn, so nothing else of the profile appears.
  if (profile.obscured) {
    return (
      <Page title={words('Profile', 'الملف الشخصي')}>
        <Notice message={actions.error ?? words('Profile unavailable', 'الملف مو متاح')} />
        {profile.canUnblock && (
          <View style={styles.unblock}>
            <Action
              label={words('Unblock', 'فك الحظر')}
              disabled={actions.busy}
              onPress={() => actions.relationship(profile, 'unblock')}
            />
          </View>
        )}
      </Page>
    );
  }

  // A failed load goes before a failed action, and only it offers a retry, because the retry loads
  // the profile again and would not repeat an action.
  const error = remote.error ?? actions.error;
  // The two flags lean opposite ways while they are not loaded. Crests show unless their flag is
  // exactly false; creating cards needs a flag that is exactly true, or a profile with
  // `verifiedIT`.
  const header = (
    <>
      {!!error && (
        <View style={{ paddingTop: insets.top }}>
          <Notice message={error} retry={remote.error ? remote.reload : undefined} />
        </View>
      )}
      <ProfileHeader
        profile={profile}
        now={remote.fetchedAt}
        busy={actions.busy}
        crests={flags?.house_symbols !== false}
        onRelationship={(action) => actions.relationship(profile, action)}
        onStatus={() => setSheet('status')}
        canCreateCards={profile.verifiedIT === true || flags?.premium_card_creator === true}
        onCards={() => setSheet('cards')}
        onAbout={() => setSheet('about')}
        onReport={actions.report}
        onPostAlert={() => actions.postAlert(profile)}
        onMessage={() => actions.message(profile)}
      />
      {profile.memorial ? (
        <MemorialCards memorial={profile.memorial} onSay={actions.pray} />
      ) : (
        profile.canSee === false && <Notice message="This profile is private." />
      )}
    </>
  );

  // `sheet` alone opens nothing: the status and card sheets also need `profile.isOwn`, and the
  // account card needs a username.
  return (
    <>
      <PostList profile={profile} remote={remote} posts={posts} header={header} onError={actions.setError} />
      {sheet === 'about' && !!profile.username && (
        <AccountInfoCard handle={profile.username} close={closeSheet} />
      )}
      {sheet === 'status' && profile.isOwn && (
        <ProfileStatus
          mood={profile.statusMood}
          text={profile.statusText}
          close={closeSheet}
          saved={remote.refresh}
        />
      )}
      {sheet === 'cards' && profile.isOwn && (
        <CardLibrary
          owner={profile.id}
          author={profile.name ?? ''}
          avatar={profile.avatarUrl}
          close={closeSheet}
        />
      )}
      {actions.askingCode && (
        <FriendCodePrompt
          busy={actions.busy}
          error={actions.error}
          onSend={(code) => actions.relationship(profile, 'friend', code)}
          onClose={actions.closeCodePrompt}
        />
      )}
    </>
  );
}

/** Tells somebody that their profile was opened. The server counts one opening once. */
function useVisit(profile: Profile | undefined) {
  // Made once for each mount and sent with the visit, so that a second sending from the same
  // opening carries the same id.
  const [openingId] = useState(() => sendingKey());
  // The id last told of. It keeps the visit from being sent again if the effect runs twice for one
  // profile.
  const told = useRef<string>(undefined);
  // An id and not the profile object: a refresh brings a new object but the same id, and so does
  // not start the effect again. One's own and obscured profiles give undefined and are not told
  // of; a private one is.
  const visited = profile && !profile.isOwn && !profile.obscured ? profile.id : undefined;
  useEffect(() => {
    if (!visited || told.current === visited) return;
    // Set before the request ends, so a failed visit is not tried again for this profile. The
    // failure is swallowed because the reader did not ask for anything that could fail.
    told.current = visited;
    sendProfileAction(visited, { action: 'visit', openingId }).catch(() => {});
  }, [visited, openingId]);
}

const styles = StyleSheet.create({ unblock: { alignItems: 'center' } });
