/*
 * Forms the composer's footer: a scrolling strip of tools with the send button fixed beside it.
 * The tools change the part through edit, and open trays and pickers through composer.set. Since
 * tray holds one value, the feelings, the extra menu and the audience sheet exclude one another.
 * The feelings replace the tools in the strip, whereas the extra menu opens above it.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { REACTIONS, ReactionFace, type ReactionKind } from '@/design/icons/ReactionFace';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import type { PostDraft } from '../draft/postDraft';
import { MAY_CLOSE_COMMENTS } from '../draft/postRequest';
import type { Composer } from '../screen/composerStore';
import { canSend, isContinuation, isOn, offersPoll } from '../screen/offers';
import type { PartProps } from '../screen/partProps';
import { withHashtagBegun } from '../typing/captionEdits';
import { AudienceTool } from './AudienceTool';
import { pollTool } from './pollTool';
import { SELECTED_TINT, ToolButton } from './ToolButton';
import { ToolMenu } from './ToolMenu';

/** One tap makes a thought the caption of a song, and from there it has to find back. */
const hasMenu = ({ kind }: PostDraft, composer: Composer) =>
  MAY_CLOSE_COMMENTS.includes(kind) || (kind === 'listening' && composer.kind !== kind);

function Divider() {
  const theme = useZuiTheme();
  return <View style={[styles.divider, { backgroundColor: theme.token('border') }]} />;
}

/**
 * Which tools appear depends on the terms, the kind of the part and its place in the thread; busy
 * disables them without removing them.
 */
function Tools(props: PartProps) {
  const { composer, state, terms, part, edit } = props;
  const { busy, tray, peoplePicker, stickerPicker } = state;
  const { kind, feeling, sticker } = part;
  // The new text and the caret come from one call and belong together, so the caret is set right
  // after the body it was computed for.
  function beginHashtag() {
    const { body, caret } = withHashtagBegun(part.body);
    edit({ body });
    // A phone would leave it in the middle, where its writer has just mended a word.
    composer.set({ caret, forcedCaret: caret });
  }
  // Buttons light up for stored content as well as for an open picker: the menu button stays
  // selected while the part has a poll or closed comments, even with the tray shut. The sticker
  // button has two roles: with a sticker it removes it, without one it toggles the picker. The
  // feeling button shows a faded smile until a feeling is chosen.
  return (
    <>
      {!isContinuation(terms, state.index) && <AudienceTool {...props} />}
      {isOn(terms, 'post_tags') && (
        <ToolButton
          label="Tag friends"
          icon="people-outline"
          selected={part.tags.length > 0 || peoplePicker === 'tags'}
          disabled={busy}
          onPress={() => composer.set({ peoplePicker: peoplePicker === 'tags' ? null : 'tags' })}
        />
      )}
      {isOn(terms, 'post_hashtags') && (
        <ToolButton label="Hashtags" keepsCursor disabled={busy} onPress={beginHashtag}>
          <Text size={21} weight="semibold" tone="quiet">
            #
          </Text>
        </ToolButton>
      )}
      {isOn(terms, 'post_feelings') && (
        <ToolButton
          label="Choose how you feel"
          tint={feeling ? SELECTED_TINT : 0}
          disabled={busy}
          onPress={() => composer.set({ tray: 'feeling' })}
        >
          <ReactionFace kind={feeling ?? 'smile'} size={22} opacity={feeling ? 1 : 0.72} />
        </ToolButton>
      )}
      {(kind === 'thought' || kind === 'photo') && (
        <ToolButton
          label={sticker ? 'Remove sticker' : 'Add a sticker'}
          icon="happy-outline"
          selected={!!sticker || stickerPicker}
          disabled={busy}
          onPress={() =>
            sticker ? edit({ sticker: null }) : composer.set({ stickerPicker: !stickerPicker })
          }
        />
      )}
      {hasMenu(part, composer) && (
        <ToolButton
          label="More composer tools"
          icon="add"
          selected={tray === 'more' || part.poll.length > 0 || part.commentsDisabled}
          disabled={busy}
          onPress={() => composer.set({ tray: tray === 'more' ? null : 'more' })}
        />
      )}
      {kind === 'photo' && offersPoll(terms, part) && <ToolButton {...pollTool(props)} disabled={busy} />}
      {kind === 'photo' && (
        <ToolButton
          label="Hide"
          icon="eye-off-outline"
          selected={part.spoiler}
          disabled={busy}
          onPress={() => edit({ spoiler: !part.spoiler })}
        />
      )}
    </>
  );
}

/**
 * Takes the place of the tools while the tray is "feeling", so it needs its own way back.
 */
function Feelings({ composer, state: { busy }, part, edit }: PartProps) {
  const close = () => composer.set({ tray: null });
  const choose = (face: ReactionKind) => {
    // Tapping the face already chosen clears the feeling. Either way the strip returns to the
    // tools.
    edit({ feeling: face === part.feeling ? undefined : face });
    close();
  };
  return (
    <>
      <ToolButton label="Back to tools" icon="close" selected={false} disabled={busy} onPress={close} />
      <Divider />
      {REACTIONS.map((face) => (
        <ToolButton
          key={face}
          label={`Feeling ${face}`}
          selected={face === part.feeling}
          disabled={busy}
          onPress={() => choose(face)}
        >
          <ReactionFace kind={face} size={26} />
        </ToolButton>
      ))}
    </>
  );
}

/** The composer's footer: the tools for the part at hand, and Share. */
export function ToolBar({ onSend, ...props }: PartProps & { onSend(): void }) {
  // onSend is split off above, so the remaining props can be handed on whole to the menu, the
  // feelings and the tools.
  const { state, terms } = props;
  const theme = useZuiTheme();
  // One answer governs both whether the button can be pressed and how it is coloured, so the two
  // cannot disagree.
  const ready = canSend(terms, state);
  // The send button sits outside the ScrollView and stays in view however far the tools are
  // scrolled. Persisting handled taps lets a tool react to the first tap while the keyboard is up,
  // instead of that tap only closing it.
  return (
    <View>
      {state.tray === 'more' && <ToolMenu {...props} />}
      <View style={[styles.row, { borderColor: theme.token('border') }]}>
        <ScrollView
          horizontal
          showsHorizontalScrollIndicator={false}
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={styles.strip}
        >
          {state.tray === 'feeling' ? <Feelings {...props} /> : <Tools {...props} />}
        </ScrollView>
        <Divider />
        <Tap
          role="button"
          label={state.busy ? 'Sharing' : 'Share moment'}
          disabled={!ready}
          onPress={onSend}
          style={[styles.share, { backgroundColor: theme.alpha('accent', ready ? 1 : 0.14) }]}
          pressedStyle={styles.pressed}
        >
          <Icon
            name="paper-plane"
            size={20}
            color={ready ? theme.token('on-accent') : theme.alpha('accent-ink', 0.45)}
          />
        </Tap>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    padding: 10,
    borderTopWidth: StyleSheet.hairlineWidth,
  },
  // Without a gap the six tools of a thought fit a narrow phone.
  strip: { alignItems: 'center' },
  divider: { width: 1, height: 24 },
  share: { width: 44, height: 44, borderRadius: 22, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.75 },
});
