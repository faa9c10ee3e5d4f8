/*
 * Draws the field, the send button and everything around them from the composer's store, and hands
 * each tap or change back to the composer. The draft, the photos and the message being answered or
 * edited live in that store; only the open menu and the open sheet are state of this component. An
 * entry of the attach menu either calls the composer at once or names a sheet, which is then drawn
 * below. Pasted pictures take the same way into the strip as picked ones do after their choice.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useFocusEffect } from '@/core/shell/focusEffect';
import { Action } from '@/design/controls/Action';
import { BarMenu, type BarMenuItem } from '@/design/controls/BarMenu';
import { BarButton } from '@/design/controls/bars';
import { Field } from '@/design/controls/Field';
import { Icon } from '@/design/controls/Icon';
import { english } from '@/design/sentence';
import { useZuiTheme } from '@/design/theme';
import { enterSends } from '@/platform/keys/enterSends';
import { PasteArea } from '@/platform/keys/PasteArea';
import { useReloadQuestion } from '@/platform/system/reloadQuestion';
import { growsWithText } from '@/platform/text/growing';
import { TapSubject } from '@/platform/touch/secondTap';
import { Tap } from '@/platform/touch/tap';
import { useLiveLocation } from '../live/useLiveLocation';
import { MessageCrypto } from '../state/messageCrypto';
import { outgoingMessages } from '../state/outgoingMessages';
import { type ChatMessage, messageSummary, senderOf, type Thread } from '../thread/chatMessage';
import { QuoteBar } from '../thread/QuoteBar';
import { type AttachSheet, AttachSheets } from './AttachSheets';
import type { ChatComposer } from './chatComposer';
import { PhotoStrip } from './PhotoStrip';
import { Unsent } from './Unsent';

/**
 * Listens only while the screen has the focus, so a chat that lies underneath does not take a
 * picture meant for the one on top. The effect depends on add: a new function on each render would
 * detach and attach the paste again each time.
 */
function usePastedPictures(add: ChatComposer['addPhotos']) {
  useFocusEffect(
    useCallback(() => {
      // The listener is there before the paste is attached, so the first event cannot be missed. A
      // failure to attach is swallowed, and the field then works without pasted pictures.
      const listening = MessageCrypto.addListener('dmRichMedia', ({ items }) => add(items));
      MessageCrypto.attachRichMediaPaste().catch(() => {});
      return () => {
        listening.remove();
        MessageCrypto.detachRichMediaPaste().catch(() => {});
      };
    }, [add]),
  );
}

/**
 * Photo and place go straight to the composer, while the other entries open a sheet where
 * something is still to be chosen or recorded.
 */
const attachMenu = (
  { pickPhotos, sendPlace }: ChatComposer,
  showSheet: (sheet: AttachSheet) => void,
): BarMenuItem[] => [
  { label: 'Photo', icon: 'image-outline', onPress: pickPhotos },
  { label: 'Place', icon: 'location-outline', onPress: sendPlace },
  { label: 'Live location', icon: 'navigate-outline', onPress: () => showSheet('live') },
  { label: 'Voice', icon: 'mic-outline', onPress: () => showSheet('voice') },
  { label: 'Stickers', icon: 'happy-outline', onPress: () => showSheet('stickers') },
  { label: 'Music', icon: 'musical-notes-outline', onPress: () => showSheet('music') },
];

/**
 * The name of the sender would read oddly when viewers answer their own message, so that case has
 * its own words.
 */
const replyHeading = (message: ChatMessage, thread: Thread) =>
  message.senderId === thread.viewerId
    ? 'Replying to yourself'
    : english('Replying to {name}', { name: senderOf(message, thread) });

export interface ComposerProps {
  composer: ChatComposer;
  thread: Thread;
  voiceLimit: number;
}

/** The foot of a chat, where messages are written. */
export function Composer({ composer, thread, voiceLimit }: ComposerProps) {
  const { token } = useZuiTheme();
  const { draft, returned, replying, editing, choices, photos } = composer.store.use();
  const live = useLiveLocation();
  const [menuOpen, setMenuOpen] = useState(false);
  const [sheet, setSheet] = useState<AttachSheet>();
  usePastedPictures(composer.addPhotos);
  // The empty list makes this run once after mounting, not again when the composer prop changes.
  useEffect(composer.explain, []);

  // An edit goes before a reply when both are set, here and in the heading of the quote bar.
  const chosen = editing ?? replying;
  // The message may have been unsent since.
  const target = chosen && composer.chat.current(chosen);
  // Decides what the button is: with words or photos it sends them, otherwise it sends a
  // checkmark. Enter asks for the same flag, so in an empty field it sends nothing. A draft of
  // blanks counts as empty.
  const filled = draft.trim() !== '' || photos.length > 0;
  // Without words, a second tap during a photo send has nothing new to send, so the button is
  // disabled. Once a letter is typed it works again.
  const waits = draft.trim() === '' && composer.isSendingPhotos();
  // What lies on the device may have been changed since.
  const kept = outgoingMessages.use(composer.userId, composer.chat.id).find(({ key }) => key === returned);
  // If the message under the returned key holds "b" and the field shows "b", a reload loses
  // nothing. With "bc" in the field the stored body differs, and the question is needed.
  const isKept = draft.trim() === '' || kept?.draft?.body === draft;
  // A photo without a key has not been given a place on the device yet, so it counts as something
  // to lose.
  useReloadQuestion(!isKept || photos.some(({ key }) => !key));

  const insets = useSafeAreaInsets();
  const field = useRef<TextInput>(null);
  // Starts with the present value, so that opening the chat does not pull the focus into the
  // field. Only a later change of choices does.
  const lastChoice = useRef(choices);
  useFocusEffect(
    useCallback(() => {
      // The effect also runs when the screen gets the focus back. Without this check each return
      // would focus the field, although nothing was chosen.
      if (choices === lastChoice.current) return;
      lastChoice.current = choices;
      // The sheet that it was chosen in first gives the focus back.
      const timer = setTimeout(() => field.current?.focus());
      // If the screen loses the focus before the timer fires, the field is not focused behind it.
      return () => clearTimeout(timer);
    }, [choices]),
  );
  return (
    <>
      <View style={[styles.foot, { borderColor: token('border') }]}>
        {live.share?.thread === composer.chat.id && (
          <Action quiet label="Stop sharing live location" onPress={() => composer.follow(live.stop)} />
        )}
        <Unsent composer={composer} />
        {target && (
          <QuoteBar
            heading={editing ? 'Editing message' : replyHeading(target, thread)}
            summary={messageSummary(target)}
            closeLabel="Cancel"
            onClose={composer.cancel}
          />
        )}
        <PhotoStrip composer={composer} />
        <View style={styles.input}>
          <View>
            <BarButton icon="add" label="Attach" onPress={() => setMenuOpen(true)} />
          </View>
          <PasteArea style={styles.rest}>
            <Field
              {...enterSends(() => filled && composer.submit())}
              multiline
              ref={field}
              aria-label="Message"
              placeholder="Message"
              value={draft}
              onChangeText={composer.type}
              style={[styles.field, growsWithText]}
            />
          </PasteArea>
          {/* What stood here may have arrived all the same: a finger on its way to it must not send a checkmark. */}
          <TapSubject value={`${filled}`} quick={filled}>
            <Tap
              role="button"
              label={filled ? 'Send' : 'Send checkmark'}
              keepsCursor
              disabled={waits}
              onPress={composer.submit}
              style={[styles.send, { backgroundColor: token('accent') }, waits && styles.waiting]}
              pressedStyle={styles.pressed}
            >
              <Icon name={filled ? 'arrow-up' : 'checkmark'} size={22} color={token('on-accent')} />
            </Tap>
          </TapSubject>
        </View>
      </View>
      <BarMenu
        start
        bottom={insets.bottom + 72}
        open={menuOpen}
        onClose={() => setMenuOpen(false)}
        groups={[attachMenu(composer, setSheet)]}
      />
      <AttachSheets {...{ composer, voiceLimit, sheet }} close={() => setSheet(undefined)} />
    </>
  );
}

/**
 * The field starts as high as the button beside it, 44, and grows with its text up to 140. One
 * line of 24 and twice the padding of 10 make exactly 44.
 */
const styles = StyleSheet.create({
  foot: { paddingHorizontal: 12, paddingVertical: 10, gap: 8, borderTopWidth: 1 },
  input: { flexDirection: 'row', alignItems: 'flex-end', gap: 8 },
  rest: { flex: 1 },
  field: {
    minHeight: 44,
    maxHeight: 140,
    borderRadius: 22,
    paddingHorizontal: 16,
    paddingVertical: 10,
    lineHeight: 24,
  },
  send: { width: 44, height: 44, borderRadius: 22, alignItems: 'center', justifyContent: 'center' },
  waiting: { opacity: 0.45 },
  pressed: { opacity: 0.75 },
});
