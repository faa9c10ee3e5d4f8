/*
 * Puts one post on a full page and owns what its parts must share: the comment draft, the open
 * layer, the reaction selection, the notice and the current photo. `usePost` supplies the data and
 * the actions, PostContent shows them, and CommentBar writes through the draft. Presses travel up
 * through `actions` or a setter, and the result comes down again as props. Sharing and editing
 * asked for on opening are each acted on once.
 */
import { useRouter } from 'expo-router';
import { useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useLatest } from '@/core/latest';
import { useHush } from '@/core/push/useHush';
import { useSession } from '@/core/session';
import { useGoBack } from '@/core/shell/goBack';
import { ageLong } from '@/core/time/age';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { Page } from '@/design/controls/Page';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { useScreenshotReport } from '@/messages/thread/useScreenshotReport';
import { KeyboardAvoider } from '@/platform/keys/keyboard';
import { StaysPut } from '@/platform/touch/secondTap';
import { Tap } from '@/platform/touch/tap';
import { beneath } from '@/platform/window/beneath';
import type { RowActions } from '@/timeline/feedRow';
import type { ReactionKind } from '@/timeline/post';
import { postRights } from '@/timeline/postRights';
import { ReactionPicker, type ReactionSelection } from '@/timeline/reactions/ReactionPicker';
import { forgetInstantShare, isInstantShareAsked } from '@/timeline/repost';
import { CommentBar, LeftWords } from './comments/CommentBar';
import { createCommentDraft } from './comments/commentDraft';
import type { PostLayer } from './menu/PostActionsSheet';
import { PostLayers } from './menu/PostLayers';
import { PostContent } from './PostContent';
import { usePost } from './usePost';

export interface PostScreenProps {
  id: string;
  /** A comment to scroll to. */
  comment?: string;
  /** Opens with the share card. */
  sharing: boolean;
  /** Opens with the post's words in the bar, if it is the viewer's own. */
  editing: boolean;
}

/**
 * A round button for the header; the label stands in for the dots, which say nothing when read
 * aloud.
 */
function MenuButton({ onPress }: { onPress(): void }) {
  const { token } = useZuiTheme();
  return (
    <Tap
      role="button"
      label="Post actions"
      onPress={onPress}
      style={[styles.menu, { backgroundColor: token('bg2'), borderColor: token('border') }]}
      pressedStyle={styles.pressed}
    >
      <Text size={15} weight="bold" tone="accent">
        •••
      </Text>
    </Tap>
  );
}

/** One post in full. Give it the post's id as its key. */
export function PostScreen({ id, comment, sharing, editing }: PostScreenProps) {
  const router = useRouter();
  const goBack = useGoBack();
  const state = usePost(id);
  const { row } = state;
  const detail = state.detail.data;
  useScreenshotReport(`${state.path}/social`, detail !== null);
  useHush(`/post/${id}`);

  const { userId } = useSession();
  // Created once for the mounted screen and not again when `id` changes. This is why the screen
  // needs the post's id as its key: without it, a new post would be shown with the draft of the
  // last one.
  const [draft] = useState(() => createCommentDraft(id, userId ?? ''));
  const { setError } = state;
  const { refresh } = state.detail;
  // What `draft.open` returns is handed to React as the cleanup, so it runs on unmount or before
  // the effect runs again. The two functions are taken out of `state` above so that the effect
  // depends on them and not on the whole object.
  useEffect(() => {
    const showArrived = () => {
      setError(null);
      void refresh();
    };
    return draft.open(showArrived);
  }, [draft, refresh, setError]);
  // Picks the first layer: none without `sharing`, 'timeline' if an instant share was asked for
  // this id, otherwise 'share'.
  const [layer, setLayer] = useState<PostLayer | null>(() =>
    !sharing ? null : isInstantShareAsked(id) ? 'timeline' : 'share',
  );
  // Runs after the first render, when the initial layer has already read the request. Forgetting
  // it sooner would lose it; keeping it would let a later opening of the post find it again.
  useEffect(forgetInstantShare, []);
  const [selection, setSelection] = useState<ReactionSelection | null>(null);
  const [notice, setNotice] = useState('');
  // The index of the photo in view. PostContent reports it and PostLayers needs it, so it is held
  // in their common parent.
  const [photo, setPhoto] = useState(0);

  const viewerId = detail?.viewerId ?? null;
  const editPost = () => draft.editPost(row?.body ?? '');
  // Remembers that editing was asked for until it can be done. The row arrives later than the
  // first render, and the viewer's rights depend on the detail, so the effect below tries again
  // whenever either changes. The flag drops before the draft is filled; otherwise a refreshed row
  // would overwrite words already typed.
  const editWanted = useRef(editing);
  useEffect(() => {
    if (!editWanted.current || !row || !postRights(row, viewerId).edit) return;
    editWanted.current = false;
    draft.editPost(row.body);
  }, [row, viewerId, draft]);

  const react = useLatest((_postId: string, reaction: ReactionKind) => state.react(reaction));
  // Kept the same between renders while viewer, router and `react` stay the same. `react` goes
  // through `useLatest`, which lets it use the current `state` without making `state` a
  // dependency.
  const actions = useMemo<RowActions>(
    () => ({
      viewerId,
      // The post is already open on this page, so a press on it leads nowhere.
      openPost() {},
      openProfile: (handle) => router.push({ pathname: '/profile-card/[handle]', params: { handle } }),
      openPicker: (row, pill) => setSelection({ row, pill }),
      react,
    }),
    [viewerId, router, react],
  );

  // An error of loading goes before one of an action, and only the former offers a retry, as
  // `reload` repeats the load and not the action.
  const failure = state.detail.error ?? state.error;
  // It does not scroll away: a failure has to be seen from the end of a long thread too. Nor does it stand above the post,
  // where it would move another answer or comment under the finger that tries again.
  const failureNotice = !!failure && (
    <Notice message={failure} retry={state.detail.error ? state.detail.reload : undefined} />
  );
  const closePicker = () => setSelection(null);

  // Without a row the page shows loading or the failure with the draft's words, so that what was
  // typed is not lost from sight. Once detail and row are there, a failure stands between the
  // scroller and the comment bar and the content stays. The layers and the picker lie outside the
  // View marked by `beneath`, which covers the page while a reaction is being picked.
  return (
    <View style={styles.fill}>
      <View {...beneath(selection !== null)} style={styles.fill}>
        <Page
          title={row?.createdAt ? ageLong(row.createdAt, state.detail.fetchedAt) : 'Moment'}
          trailing={row && <MenuButton onPress={() => setLayer('menu')} />}
        >
          <KeyboardAvoider style={styles.fill}>
            {!row && state.detail.loading && <Loading kind="post" />}
            {!row && failureNotice}
            {!!failure && !row && <LeftWords draft={draft} />}
            {detail && row && (
              <>
                <PostContent
                  detail={detail}
                  row={row}
                  state={state}
                  draft={draft}
                  actions={actions}
                  linkedId={comment}
                  onPhotoChange={setPhoto}
                />
                {failureNotice}
                <StaysPut>
                  <CommentBar state={state} row={row} draft={draft} />
                </StaysPut>
              </>
            )}
          </KeyboardAvoider>
          {notice !== '' && <Notice message={notice} />}
        </Page>
      </View>
      {layer && detail && row && (
        <PostLayers
          layer={layer}
          photo={photo}
          detail={detail}
          row={row}
          state={state}
          show={setLayer}
          onEdit={editPost}
          onNotice={setNotice}
        />
      )}
      <ReactionPicker
        selection={selection}
        onClose={closePicker}
        onOpen={closePicker}
        onReact={(_postId, reaction) => void state.chooseReaction(reaction)}
        onDeleted={goBack}
        onEdit={editPost}
      />
    </View>
  );
}

/**
 * `menu` is a circle: its radius of 24 is half its width of 48.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  menu: {
    width: 48,
    height: 48,
    borderRadius: 24,
    borderWidth: 1,
    alignItems: 'center',
    justifyContent: 'center',
  },
  pressed: { opacity: 0.7 },
});
