/*
 * Builds the action menu of one post from what `menuOffers` allows and carries out the entry that
 * is pressed. Some entries swap the shown layer through `show`; others put the menu away first and
 * then act through `state`, so what they have to say comes as a notice or an alert and not inside
 * the sheet. Reporting stays in the sheet for one more step, where a local flag swaps the entries
 * for the list of reasons. The entries that undo a re-zemb or send to a chat hang on `rezemb.data`
 * and are missing until that has been read.
 */
import { useState } from 'react';
import { request } from '@/core/api';
import { announceAudienceChanged, announceRemoved } from '@/core/posting/postEvents';
import { alert, ask } from '@/design/controls/alert';
import { useCopy } from '@/design/copy';
import type { FeedRow } from '@/timeline/feedRow';
import { askWhatToDelete } from '@/timeline/reactions/askWhatToDelete';
import { rezembesOnServer, rezembOnServer } from '@/timeline/repost';
import { PLAYING } from '@/timeline/shell/moments';
import {
  DELETION_NOTE,
  type PostDetail,
  type PostPatch,
  type PostSocialAction,
  REPORT_REASONS,
  type ReportReason,
} from '../postDetail';
import { ActionSheet, type SheetEntry } from '../sheets/ActionSheet';
import type { PostState } from '../usePost';
import { menuOffers } from './menuOffers';

/** What lies over the post screen: its menu, or something that the menu opens. "timeline" posts the card unasked. */
export type PostLayer = 'menu' | 'audience' | 'forward' | 'share' | 'timeline' | 'design';

/**
 * `detail` and `row` must describe the same post, since rights are worked out from both together.
 * `show(null)` puts away whatever layer is open.
 */
export interface PostMenuProps {
  detail: PostDetail;
  row: FeedRow;
  state: PostState;
  show(layer: PostLayer | null): void;
  onEdit(): void;
  /** Says something at the foot of the page. */
  onNotice(text: string): void;
}

/**
 * Needs at least one letter: an empty word has no `word[0]` and would throw.
 */
const capitalised = (word: string) => word[0].toUpperCase() + word.slice(1);

export function PostActionsSheet({ detail, row, state, show, onEdit, onNotice }: PostMenuProps) {
  const { copy } = useCopy();
  const [reporting, setReporting] = useState(false);
  const { path, busy, runAction, rezemb } = state;
  const offers = menuOffers(detail, row, state.features);
  const close = () => show(null);

  // Goes straight from the menu to another layer, without closing in between, and stays usable
  // while `busy`.
  const opens = (label: string, layer: PostLayer): SheetEntry => ({ label, onPress: () => show(layer) });
  // `disabled` follows `busy` unless told otherwise, so a second action cannot be started while
  // one runs. Edit passes `false` and can be opened all the same.
  const does = (label: string, act: () => unknown, disabled = busy): SheetEntry => ({
    label,
    disabled,
    onPress() {
      // Closing comes first because some acts show a layer of their own, as "Send to chat" does:
      // closed afterwards, that layer would vanish at once.
      close();
      act();
    },
  });
  const patches = (label: string, patch: PostPatch) => does(label, () => runAction(path, patch, 'PATCH'));
  const social = (action: PostSocialAction) => runAction(`${path}/social`, action);

  async function shareToTimeline() {
    // Nothing is awaited before this, so it runs in the same press as the `show(null)` of `does`
    // and, coming later, decides the layer.
    if (!rezembesOnServer(row, detail.viewerId)) return show('timeline');
    await rezembOnServer(row.id, copy);
    // Only after the server has made the re-zemb does a new read bring its id, on which "Undo
    // re-zemb" depends.
    await rezemb.reload();
  }

  async function undoRezemb() {
    try {
      await request(`${path}/rezemb`, { method: 'DELETE', again: true, chooses: 'rezemb' });
    } catch (failure) {
      // Leaves early, so a failed removal is neither announced nor confirmed and the held state
      // stays as it was.
      return state.fail(failure, { fallback: "Couldn't do that.", onError: onNotice });
    }
    // The id is taken from the state held so far, hence before the reload that reads it anew.
    if (rezemb.data?.rezembId) announceRemoved(rezemb.data.rezembId);
    onNotice('Re-zemb undone');
    await rezemb.reload();
  }

  async function report(reason: ReportReason) {
    const agreed = await ask({ title: 'Report this moment?', yes: 'Send report', destructive: true });
    // A refusal in the dialog sends nothing, and the thanks appear only when the action came back
    // as `done`.
    if (agreed && (await social({ action: 'report', reason })) === 'done')
      alert(copy('Report sent', 'تم إرسال البلاغ'));
  }

  async function remove() {
    const what = await askWhatToDelete(row, DELETION_NOTE);
    // No choice means no deletion. `thread` passes `true` to `destroy`, any other choice `false`.
    if (what) await state.destroy(what === 'thread');
  }

  if (reporting) {
    const reasons = REPORT_REASONS.map((reason) => does(capitalised(reason), () => report(reason)));
    return <ActionSheet title="Report moment" entries={reasons} onDismiss={close} />;
  }

  // The current flags decide both label and patch: with `pinned` true the entry reads "Unpin from
  // profile" and sends `profilePinned: false`.
  const { commentsDisabled, hidden, pinned, timelinePinned } = row;
  const entries = [
    offers.share && opens(copy('Share', 'مشاركة'), 'share'),
    offers.shareToTimeline && does(copy('Share to timeline', 'ريزمب'), shareToTimeline),
    offers.design && opens('Design card', 'design'),
    offers.edit && does('Edit', onEdit, false),
    offers.audience && opens('Who can see it', 'audience'),
    offers.own &&
      patches(commentsDisabled ? 'Enable comments' : 'Disable comments', {
        commentsDisabled: !commentsDisabled,
      }),
    offers.own && patches(hidden ? 'Show post' : 'Hide post', { hidden: !hidden }),
    offers.stopPlaying && does('Stop playing', () => runAction(PLAYING, { postId: row.id })),
    offers.pinToProfile &&
      patches(pinned ? 'Unpin from profile' : 'Pin to profile', { profilePinned: !pinned }),
    !offers.own &&
      does('Mute this moment', () => social({ action: 'mute' }).then(() => announceAudienceChanged())),
    !offers.own && { label: 'Report', onPress: () => setReporting(true) },
    offers.pinToTimeline &&
      patches(timelinePinned ? 'Unpin from timeline' : 'Pin to timeline', {
        timelinePinned: !timelinePinned,
      }),
    offers.hidePin && patches('Hide from my timeline', { timelinePinHidden: true }),
    Boolean(rezemb.data?.rezembId) && does('Undo re-zemb', undoRezemb),
    rezemb.data?.canShare === true && does('Send to chat', () => show('forward')),
    offers.remove && does('Delete', remove),
  ];
  // Drops exactly `false` and nothing else. A condition that gave `undefined` or `null` would
  // reach the sheet as an entry, which is why the re-zemb ones are turned into real booleans.
  return <ActionSheet title="Moment" entries={entries.filter((each) => each !== false)} onDismiss={close} />;
}
