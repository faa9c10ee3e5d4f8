/*
 * Lets a member pick a picture, add an optional caption and send both, and lists the earlier ideas
 * with a way to withdraw those still pending. The server's list decides whether the form or the
 * reason for its absence is shown. The draft comes from useBegun, apart from that list. Sending
 * and withdrawing both run through tell, so they share one busy flag and one error.
 */
import { StyleSheet, View } from 'react-native';
import { request } from '@/core/api';
import { lasting, useBegun } from '@/core/data/begun';
import { useRemote } from '@/core/data/remote';
import { failureMessage } from '@/core/failure';
import { createTries } from '@/core/outgoing/tries';
import { sendStickerIdea } from '@/core/uploads';
import { Action } from '@/design/controls/Action';
import { Field } from '@/design/controls/Field';
import { Notice } from '@/design/controls/Notice';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { pickMedia } from '@/media/pickMedia';
import { useLatePhoto } from '@/media/useLatePhoto';
import type { PhotoFile } from '@/platform/media/libraryTypes';
import { Picture } from '@/platform/pictures/picture';
import { Rows } from '@/platform/touch/secondTap';
import { SettingsCard } from '@/settings/form/rows';
import { FormPage } from './FormPage';
import { LONGEST_CAPTION, STICKER_IDEAS, type StickerIdea, type StickerIdeaList } from './stickerIdeas';
import { useTelling } from './useTelling';

/**
 * pickMedia and useLatePhoto are given the same value, so change it here and not in one of the
 * calls.
 */
const PLACE = '/settings/sticker-ideas';
/**
 * The draft before anything is chosen or typed. Without the cast the type of picture would be null
 * alone, and a PhotoFile could not be put there later.
 */
const NO_IDEA = { picture: null as PhotoFile | null, caption: '' };

/** A member suggests a picture as a sticker, and sees what became of the earlier ones. */
export function StickerIdeasScreen() {
  const { copy } = useCopy();
  const list = useRemote<StickerIdeaList>(STICKER_IDEAS);
  const { busy, error, setError, tell } = useTelling(list);
  const tries = lasting('tries of a sticker idea', createTries);
  const { fields, change, forget } = useBegun('sticker idea', NO_IDEA);
  const { picture, caption } = fields;
  // Only the picture is replaced; a caption already typed stays, as change is given just the field
  // that differs.
  useLatePhoto(PLACE, (late) => change({ picture: late }));

  async function choose() {
    setError(null);
    // Picking doesn't go through tell, so its failure is caught here and put into the same error
    // that sending and withdrawing use.
    try {
      const [picked] = await pickMedia({ place: PLACE });
      // When nothing was picked, the draft and the tries stay as they were; just the old error is
      // gone.
      if (!picked) return;
      // An earlier one may have arrived unheard: another picture is another idea, and must not take its place.
      tries.renew();
      change({ picture: picked });
    } catch (failure) {
      setError(failureMessage(failure));
    }
  }

  function send() {
    // The button is already disabled without a picture. This check also narrows the type, so the
    // call below gets a PhotoFile and not null.
    if (!picture) return setError(copy('Choose a picture first.', 'اختر صورة أول.'));
    return tell(
      async () => {
        // Trimming waits until sending, so spaces can be typed freely: " hi " goes out as "hi",
        // and a caption of blanks as an empty string.
        await tries.run((headers) => sendStickerIdea(picture, caption.trim(), headers));
        // Reached only when the sending has succeeded. If it throws, the draft is kept and the
        // member can press again.
        forget();
      },
      copy("Couldn't send it.", 'ما قدرنا نرسله.'),
    );
  }

  // Leaves the draft alone. The encoding keeps an id that holds & or = from changing the query.
  const withdraw = (id: string) =>
    tell(
      () => request(`${STICKER_IDEAS}?id=${encodeURIComponent(id)}`, { method: 'DELETE' }),
      copy("Couldn't withdraw it.", 'ما قدرنا نسحبه.'),
    );

  // Made once and placed in either card, because withdrawing an idea can fail while the form isn't
  // shown.
  const message = error && <Notice message={error} />;
  // The list of ideas is drawn whether or not canSend is true, so a member at the limit can still
  // withdraw one. Of the reasons only "limit" has its own text, with the number filled in: a limit
  // of 3 reads "You have 3 waiting". Any other reason reads as closed.
  return (
    <FormPage
      title={copy('Suggest a sticker', 'اقترح ستكر')}
      introduction={copy(
        "Send a picture you'd like as a sticker. We review every one; the ones we like may become stickers.",
        'أرسل صورة تبيها ستكر. نراجع كل صورة، واللي تعجبنا ممكن تصير ستكر.',
      )}
      remote={list}
    >
      {({ canSend, reason, limit, items }) => (
        <>
          {canSend ? (
            <SettingsCard title={copy('New suggestion', 'اقتراح جديد')}>
              {picture && (
                <Picture
                  uri={picture.uri}
                  fit="contain"
                  label={copy('Your picture', 'صورتك')}
                  style={styles.picture}
                />
              )}
              <Action
                quiet
                label={picture ? copy('Choose another', 'اختر غيرها') : copy('Choose a picture', 'اختر صورة')}
                disabled={busy}
                onPress={choose}
              />
              <Field
                value={caption}
                onChangeText={(typed) => change({ caption: typed })}
                maxLength={LONGEST_CAPTION}
                placeholder={copy('Caption (optional)', 'وصف (اختياري)')}
                aria-label={copy('Caption (optional)', 'وصف (اختياري)')}
              />
              {message}
              <Action
                label={copy('Send suggestion', 'أرسل الاقتراح')}
                disabled={busy || !picture}
                onPress={send}
              />
            </SettingsCard>
          ) : (
            <SettingsCard>
              <Text size={15} tone="fg">
                {reason === 'limit'
                  ? copy(
                      "You have {limit} waiting. We'll review them, or withdraw one to send another.",
                      'عندك {limit} تنتظر المراجعة. نراجعها، أو اسحب وحدة عشان ترسل غيرها.',
                      { limit },
                    )
                  : copy('Sticker suggestions are closed right now.', 'اقتراح الستكرز مقفل حالياً.')}
              </Text>
              {message}
            </SettingsCard>
          )}
          {items.length > 0 && (
            <SettingsCard title={copy('Your suggestions', 'اقتراحاتك')}>
              <Rows>
                {items.map((idea) => (
                  <IdeaLine key={idea.id} idea={idea} busy={busy} onWithdraw={() => withdraw(idea.id)} />
                ))}
              </Rows>
            </SettingsCard>
          )}
        </>
      )}
    </FormPage>
  );
}

interface IdeaLineProps {
  idea: StickerIdea;
  busy: boolean;
  onWithdraw(): void;
}

/**
 * The status may be a string this code doesn't know. "accepted" and "declined" have their own
 * words and everything else reads as Reviewing, but the button to withdraw appears for "pending"
 * alone. A null caption gives way to a general label.
 */
function IdeaLine({ idea: { caption, status }, busy, onWithdraw }: IdeaLineProps) {
  const { copy } = useCopy();
  return (
    <View style={styles.line}>
      <Text size={15} tone="fg" numberOfLines={1} style={styles.caption}>
        {caption ?? copy('Sticker idea', 'فكرة ستكر')}
      </Text>
      <Text size={13} tone="quiet">
        {status === 'accepted'
          ? copy('Liked', 'عجبتنا')
          : status === 'declined'
            ? copy('Not this time', 'مو هالمرة')
            : copy('Reviewing', 'تحت المراجعة')}
      </Text>
      {status === 'pending' && (
        <Action quiet label={copy('Withdraw', 'سحب')} disabled={busy} onPress={onWithdraw} />
      )}
    </View>
  );
}

/**
 * The caption grows from a base of 110 and pushes status and button to the end of the line. When
 * they don't fit beside it, the wrap moves them below instead of squeezing them.
 */
const styles = StyleSheet.create({
  picture: { width: '100%', height: 200 },
  line: {
    minHeight: 44,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignContent: 'center',
    alignItems: 'center',
    gap: 10,
  },
  caption: { flexGrow: 1, flexBasis: 110, textAlign: 'left' },
});
