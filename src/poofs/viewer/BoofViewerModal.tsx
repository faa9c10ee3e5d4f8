/*
 * Shows one author's Poofs full screen, one at a time and only forwards. `Viewer` holds the
 * position and mounts a `ShownPoof` keyed by the Poof's id, so open sheets and a resting finger
 * are forgotten when the next one comes. `ShownPoof` tells `useShowing` whether something holds
 * the Poof up, and sends each way out through its `leave`. `onLeft` then lets `Viewer` move on or
 * close.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAction } from '@/core/action';
import { useSilenceBelow } from '@/core/audio/playback';
import { useLatest } from '@/core/latest';
import { useSession } from '@/core/session';
import { steadyNow } from '@/core/time/steadyNow';
import { ask } from '@/design/controls/alert';
import { Cover, DARK_GROUND } from '@/design/controls/Cover';
import { useCopy } from '@/design/copy';
import { TapSubject, UNREAD_MS, useCameAt } from '@/platform/touch/secondTap';
import { StatusBar } from '@/platform/views/statusBar';
import type { BoofGroup, BoofReplyTarget, BoofReportReason } from '../boof';
import { deleteBoof } from '../boofCalls';
import { reportBoof } from '../deeds';
import { ActivitySheet } from './ActivitySheet';
import { BoofReplyThreadSheet } from './BoofReplyThreadSheet';
import { ReportSheet } from './ReportSheet';
import { Stage } from './Stage';
import { useShowing } from './useShowing';
import { ViewerFooter } from './ViewerFooter';
import { ViewerHeader } from './ViewerHeader';
import type { Exit } from './viewing';

export interface BoofViewerModalProps {
  /** Keep the object that was opened: another one starts the shown Poof over. */
  group: BoofGroup | null;
  onClose(): void;
}

/** One author's Poofs, one after the other. There is no way back to an earlier one. */
export function BoofViewerModal({ group, onClose }: BoofViewerModalProps) {
  // An author without Poofs shows nothing, so `Viewer` can count on at least one. The key makes
  // another author start from the first Poof.
  return group?.boofs.length ? <Viewer key={group.userId} group={group} onClose={onClose} /> : null;
}

/**
 * Lets the cover's wish to close reach the Poof on show, which may turn it down.
 */
interface ShownPoofHandle {
  back(): void;
}

function Viewer({ group, onClose }: { group: BoofGroup; onClose(): void }) {
  const [reached, setReached] = useState(0);
  const shown = useRef<ShownPoofHandle>(null);
  useSilenceBelow();
  const last = group.boofs.length - 1;
  // The list may get shorter while it is open. With position 2 reached and two Poofs left, `last`
  // is 1 and so is the position; without the limit, reading the id of a missing Poof would throw.
  const position = Math.min(reached, last);
  return (
    <Cover form="full" edgeless guarded onClose={() => shown.current?.back()}>
      <StatusBar style="light" />
      {/* Time leads from one to the next, under a finger that is on its way to the last one's buttons. */}
      <TapSubject value={group.boofs[position].id}>
        <ShownPoof
          key={group.boofs[position].id}
          ref={shown}
          group={group}
          position={position}
          onLeft={(exit) => (exit === 'next' && position < last ? setReached(position + 1) : onClose())}
        />
      </TapSubject>
    </Cover>
  );
}

interface ShownPoofProps {
  ref: Ref<ShownPoofHandle>;
  group: BoofGroup;
  position: number;
  /**
   * With three Poofs, 'next' moves on from positions 0 and 1 and closes at 2; 'close' closes from
   * any of them.
   */
  onLeft(exit: Exit): void;
}

function ShownPoof({ ref, group, position, onLeft }: ShownPoofProps) {
  const { copy } = useCopy();
  const { userId } = useSession();
  const boof = group.boofs[position];
  const [fingerDown, setFingerDown] = useState(false);
  const [sheet, setSheet] = useState<'activity' | 'report' | null>(null);
  const [thread, setThread] = useState<BoofReplyTarget | null>(null);
  // A finger on the photo, an open sheet and an open thread count alike, as one flag. A new sheet
  // that should hold the Poof has to be added here.
  const showing = useShowing(group, boof, fingerDown || sheet !== null || thread !== null, onLeft);
  const { photo } = showing;
  const removal = useAction();
  // `remove` waits for an answer and then for the server, with renders in between. Going through
  // `useLatest` keeps it from calling a `leave` that has grown old by then.
  const leave = useLatest(showing.leave);
  const cameAt = useCameAt('', showing.running);
  // Counts only while the Poof is running; before that, going back closes at once.
  const hasJustCome = () => showing.running && steadyNow() - cameAt.current < UNREAD_MS;
  // Within `UNREAD_MS` of the Poof's coming, back does nothing, as it may have been meant for what
  // was there before. Later it closes.
  useImperativeHandle(ref, () => ({ back: () => hasJustCome() || leave('close') }));

  async function remove() {
    const agreed = await ask({
      title: copy('Poof this now?', 'تحذف البوف الآن؟'),
      message: copy(
        'Removes both the photo and active reply threads immediately.',
        'سيحذف الصورة والردود النشطة فورًا.',
      ),
      yes: copy('Poof now', 'احذف البوف'),
      no: copy('Cancel', 'إلغاء'),
      destructive: true,
    });
    if (!agreed) return;
    await removal.run(async () => {
      // A deletion that the server doesn't confirm is made an error, so that `removal.error` shows
      // it in the header. The throw also skips the `leave` below, and the Poof stays on screen.
      if (!(await deleteBoof(boof.id)))
        throw new Error(
          copy('The photo is still out. Please try again.', 'الصورة لسا موجودة. حاول مرة ثانية.'),
        );
      // Moves on to the next Poof, or closes the viewer if this was the last.
      leave('next');
    });
  }

  function report(reason: BoofReportReason) {
    setSheet(null);
    // Not waited for: the viewer closes right away, whatever becomes of the report.
    reportBoof(userId ?? '', boof.id, reason);
    leave('close');
  }

  // Serves both sides: the author arrives from the activity sheet with a viewer's id and name, a
  // viewer from the Reply button with their own id and the author's name. Both states change in
  // one go, so the Poof is still held up as one sheet gives way to the other.
  function openThread(threadViewerId: string, title: string) {
    setSheet(null);
    setThread({ boofId: boof.id, threadViewerId, title });
  }

  return (
    <View style={styles.screen}>
      {/* Whoever taps on until the photo comes, or gives up just then, has not seen it, and it could not be opened again. */}
      <TapSubject value={`${showing.running}`}>
        <Stage
          photo={photo}
          clear={showing.clear}
          leaving={showing.leaving}
          onShown={showing.onShown}
          onBroken={showing.onBroken}
          onFinger={setFingerDown}
          // A tap meant for the Poof before must not skip one that is still on its way.
          onExit={(exit) => (photo || exit === 'close') && leave(exit)}
        />
        <ViewerHeader
          group={group}
          position={position}
          progress={showing.running ? showing.progress : null}
          error={removal.error ?? (photo?.kind === 'failed' ? photo.message : '')}
          deleting={removal.busy}
          onDelete={remove}
          onReport={() => setSheet('report')}
          onClose={() => leave('close')}
        />
      </TapSubject>
      <ViewerFooter
        boof={boof}
        // Its author may have deleted it since the timeline heard of it, and its words with it.
        caption={photo && photo.kind !== 'failed' ? boof.caption : null}
        isOwn={group.isOwn}
        onActivity={() => setSheet('activity')}
        onReply={() => userId && openThread(userId, group.name)}
      />
      {sheet === 'activity' && (
        <ActivitySheet boofId={boof.id} onThread={openThread} onClose={() => setSheet(null)} />
      )}
      {sheet === 'report' && <ReportSheet onReason={report} onClose={() => setSheet(null)} />}
      <BoofReplyThreadSheet target={thread} onClose={() => setThread(null)} />
    </View>
  );
}

/**
 * Both layers of `Stage` are positioned absolutely and take no room, so the spacing pushes the
 * header to the top and the footer to the bottom.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'space-between', overflow: 'hidden', backgroundColor: DARK_GROUND },
});
