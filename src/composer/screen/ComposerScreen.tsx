/*
 * Puts the composer together for the signed-in user: the open part of a thread as a full editor,
 * the others as rows before and after it in thread order, all inside ComposerFrame. The state
 * comes from useComposer, and changes go back through the composer object, mostly by way of the
 * props shared by the editor and the tool bar. This screen itself decides what can be saved as a
 * draft, which parts can be removed and when leaving needs a question.
 */
import { StyleSheet } from 'react-native';
import { useSession } from '@/core/session';
import { ask } from '@/design/controls/alert';
import { Notice } from '@/design/controls/Notice';
import { Revealed, RevealingList } from '@/design/controls/Revealed';
import { useCopy } from '@/design/copy';
import { useReloadQuestion } from '@/platform/system/reloadQuestion';
import { TapSubject } from '@/platform/touch/secondTap';
import { isDirty, type PostDraft } from '../draft/postDraft';
import { draftsSave } from '../draft/savedDrafts';
import { takeBack, type UnsentPost } from '../send/unsentPost';
import { ToolBar } from '../tools/ToolBar';
import { useMusicLink } from '../typing/useMusicLink';
import { ComposerFrame } from './ComposerFrame';
import type { Opening } from './composerStore';
import { composerTitle } from './kindTexts';
import { kindsToAdd } from './offers';
import { PartEditor } from './PartEditor';
import type { PartProps } from './partProps';
import { ThreadKindMenu } from './ThreadKindMenu';
import { ThreadPartRow } from './ThreadPartRow';
import { useComposer } from './useComposer';

/** Only a lone thought and a fresh photo post have somewhere to be kept. */
function savingOf({ composer, state, part }: PartProps, unsent: UnsentPost) {
  // An undefined result takes the Save draft button out of the closing question; a thread of two
  // or more parts ends here.
  if (state.parts.length > 1) return undefined;
  // A body of nothing but spaces doesn't count as a thought worth keeping.
  if (part.kind === 'thought' && !composer.continues && part.body.trim() !== '') {
    return async () => {
      // Saved first: if this fails, dropDraft is not reached and the unsent copy stays.
      await draftsSave(composer.userId, part);
      unsent.dropDraft();
    };
  }
  if (!unsent.isKeeping() || part.photos.length === 0) return undefined;
  return async () => {
    // Has to be over before the draft is kept, and a failure here keeps nothing and reaches the
    // frame's alert.
    await composer.finishEditing();
    await unsent.keepDraft();
  };
}

function OpenComposer(opening: Omit<Opening, 'seed'>) {
  const chooser = useCopy();
  const { composer, unsent, send, state, terms } = useComposer(opening);
  const { parts, index, busy, error } = state;
  const part = parts[index];
  const props: PartProps = {
    composer,
    state,
    terms,
    part,
    // Bound to the key of this part, so a change that arrives late still names the part it was
    // made for, even if another has been opened since.
    edit: (fields) => composer.change(part.key, fields),
  };
  // A running recording locks the rows of the other parts and makes a reload ask first.
  const isRecording = state.unusedTake === 'running';
  // Everything else lies in the draft.
  useReloadQuestion(isRecording);
  const songOffer = useMusicLink(composer, part);
  const kinds = kindsToAdd(terms, state);

  async function remove(other: PostDraft) {
    const { copy } = chooser;
    // A part with nothing in it goes without a question.
    const agreed =
      !isDirty([other]) ||
      (await ask({
        title: copy('Delete this part?', 'تحذف هالجزء؟'),
        message: copy('This cannot be undone.', 'ما تقدر تتراجع بعدها.'),
        yes: copy('Delete', 'حذف'),
        no: copy('Cancel', 'إلغاء'),
        destructive: true,
      }));
    if (!agreed) return;
    composer.removePart(other.key);
    // Called with the removed draft itself, as the composer no longer lists it by then.
    takeBack(composer.userId, other);
  }
  const rowOf = (other: PostDraft) => {
    // A part that already has a postId stays. The first part can go just when the composer
    // continues something: in a new thread of three, the second and third can be removed and the
    // first can't.
    const removable = !other.postId && (other !== parts[0] || !!composer.continues);
    return (
      <TapSubject key={other.key} value={other.key}>
        <ThreadPartRow
          part={other}
          // The recorder goes with its part, and so would what it has recorded so far.
          disabled={busy || isRecording}
          onSelect={() => composer.show(other.key)}
          onRemove={removable ? () => remove(other) : undefined}
        />
      </TapSubject>
    );
  };

  return (
    <ComposerFrame
      title={composerTitle(part.kind, state.source, chooser)}
      dirty={isDirty(parts) || state.unusedTake !== null}
      busy={busy}
      onSaveDraft={savingOf(props, unsent)}
      onDiscard={unsent.discard}
      footer={<ToolBar {...props} onSend={() => send(terms)} />}
    >
      <RevealingList style={styles.body}>
        {!!error && (
          <Revealed key={error}>
            <Notice message={error} />
          </Revealed>
        )}
        {parts.slice(0, index).map(rowOf)}
        <PartEditor key={part.key} {...props} songOffer={songOffer} />
        {parts.slice(index + 1).map(rowOf)}
        {kinds.length > 0 && <ThreadKindMenu kinds={kinds} onPick={composer.addPart} />}
      </RevealingList>
    </ComposerFrame>
  );
}

/** Where every post is written: one of any kind, or a chain of them. */
export function ComposerScreen(route: Pick<Opening, 'kind' | 'continues'>) {
  const { userId } = useSession();
  // The key gives another user a fresh composer, so nothing typed under one account carries over
  // to the next. Without a user nothing is drawn.
  return userId ? <OpenComposer key={userId} userId={userId} {...route} /> : null;
}

const styles = StyleSheet.create({
  body: { gap: 10, paddingHorizontal: 12, paddingTop: 4, paddingBottom: 12 },
});
