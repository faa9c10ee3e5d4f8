/*
 * Chooses what lies over the post by `layer` and hands the same menu props to whichever part is
 * drawn. The audience picker patches the post, and the chat picker reads the card afresh before
 * sending it. Sharing, posting to the timeline and designing share one editor, told apart by its
 * `design` and `timeline` props. Each part leaves through `show`, which the owner of `layer`
 * provides.
 */
import { AudiencePicker } from '@/composer/audience/AudiencePicker';
import { offeredGenderAudiences, POST_AUDIENCES } from '@/composer/audience/audiences';
import type { ComposeConfig } from '@/composer/draft/postDraft';
import { request } from '@/core/api';
import { useRemote } from '@/core/data/remote';
import { postCardContent } from '@/messages/cards/postCard';
import { ForwardSheet } from '@/messages/pickers/ForwardSheet';
import { useReach } from '@/messages/state/reach';
import { postRights } from '@/timeline/postRights';
import { PostShareEditor } from '../card/PostShareEditor';
import type { RezembState } from '../postDetail';
import { PostActionsSheet, type PostLayer, type PostMenuProps } from './PostActionsSheet';

/**
 * Offers the audiences open to this account and patches the post with the one picked.
 */
function ChangeAudience({ row, state, show }: PostMenuProps) {
  const account = useRemote<ComposeConfig>('/api/mobile/compose').data?.audience;
  // Until the account has been read it counts as not allowed, so "everyone" joins the options only
  // once the account is known not to be private.
  const mayPostToEveryone = account !== undefined && !account.isPrivate;
  const options = [
    ...POST_AUDIENCES.filter((audience) => audience !== 'everyone' || mayPostToEveryone),
    ...offeredGenderAudiences(state.features, account?.gender, true),
  ];
  const { audience = 'friends', audienceCount } = row;
  // `lock` with an `audienceCount` of 3 means three picked people and leaves the picker without a
  // selected value; `lock` with 0 selects "Only me".
  const isForPickedFriends = audience === 'lock' && audienceCount > 0;
  return (
    <AudiencePicker
      visible
      options={options}
      // "Only me" is then still to be chosen, and shuts them out.
      value={isForPickedFriends ? undefined : audience}
      disabled={state.busy}
      onDismiss={() => show(null)}
      onSelect={(audience) => {
        // The picker goes away without waiting for the patch; while that runs, `state.busy`
        // disables it if it is opened again.
        show(null);
        void state.runAction(state.path, { audience }, 'PATCH');
      }}
    />
  );
}

/**
 * Lets a chat be picked and sends the post there as a card.
 */
function SendToChat({ state, show, onNotice }: PostMenuProps) {
  const reach = useReach();

  async function sendToChat(threadId: string) {
    // Closes before any waiting, so that the notices below are seen on the page and not behind the
    // sheet.
    show(null);
    // Without a card in the state already held there is nothing to send, and no request is made.
    if (!state.rezemb.data?.card) return onNotice('Open Messages once to turn on chats.');
    try {
      // Since the page was read, the post's author may have changed its words or narrowed its circle.
      const { card } = await request<RezembState>(`${state.path}/rezemb`);
      // The fresh answer decides, even where the held state still had a card.
      if (!card) return onNotice('This post cannot be shared.');
      // "Sent" is said only if `reach` reports success; otherwise nothing is said here.
      if (await reach({ threadId }, postCardContent(card))) onNotice('Sent');
    } catch (failure) {
      // Whatever text `fail` would pass on is replaced by this one.
      state.fail(failure, { onError: () => onNotice("Couldn't send it. Try again.") });
    }
  }

  return <ForwardSheet title="Send to" current="" pick={sendToChat} close={() => show(null)} />;
}

/** The post's menu, or whichever of the things that it opens is shown. */
export function PostLayers({ layer, photo, ...menu }: PostMenuProps & { layer: PostLayer; photo: number }) {
  const { detail, row, state, show } = menu;
  if (layer === 'menu') return <PostActionsSheet {...menu} />;
  if (layer === 'audience') return <ChangeAudience {...menu} />;
  if (layer === 'forward') return <SendToChat {...menu} />;
  // Reached by `share`, `timeline` and `design`. The first two get the timeline option if the
  // viewer has that right, and only `timeline` sets `instant`; `design` goes without it.
  const toTimeline = layer !== 'design' && postRights(row, detail.viewerId, detail.post).shareToTimeline;
  return (
    <PostShareEditor
      post={detail.post}
      row={row}
      initialPhoto={photo}
      design={layer === 'design'}
      close={() => {
        // Hides the editor first; the refresh is not awaited, so closing does not hang on the
        // network.
        show(null);
        // The editor may have made a re-post, which the menu then offers to undo.
        void state.rezemb.refresh();
      }}
      timeline={toTimeline ? { viewerId: detail.viewerId, instant: layer === 'timeline' } : undefined}
      sendToChat={state.rezemb.data?.canShare ? () => show('forward') : undefined}
    />
  );
}
