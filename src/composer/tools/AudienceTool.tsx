/*
 * Shows the current audience on a button and lets the writer change it in a picker. Whether the
 * picker is open is held in the composer's shared tray state, while the audience itself belongs to
 * the part and changes through edit. Choosing also settles which people picker is open next.
 */
import { useCopy } from '@/design/copy';
import type { Pair } from '@/design/sentence';
import { dismissKeyboard } from '@/platform/keys/keyboard';
import type { PostAudience } from '@/timeline/post';
import { AudienceIcon, AudiencePicker } from '../audience/AudiencePicker';
import { AUDIENCE_PRESENTATION } from '../audience/audiences';
import { audiencesFor, isKeptPrivate } from '../screen/offers';
import type { PartProps } from '../screen/partProps';
import { ToolButton } from './ToolButton';

const SELECTED: Pair = ['Selected friends', 'أصدقاء محددون'];

/** The button that tells who will see the post, with the sheet in which that is chosen. */
export function AudienceTool({ composer, state, terms, part, edit }: PartProps) {
  const { copy, pick } = useCopy();
  const options = audiencesFor(terms, part);
  const [english, arabic] = AUDIENCE_PRESENTATION[part.audience];
  // Recipients alone do not mean the post is locked, so the button's label checks the audience as
  // well.
  const isForSome = part.recipients.length > 0;
  const choosing = state.tray === 'audience';

  // The keyboard is put away before the tray opens.
  function open() {
    dismissKeyboard();
    composer.set({ tray: 'audience' });
  }

  function choose(audience: PostAudience) {
    edit({ audience });
    // A list of recipients left open would promise a lock that is no longer there.
    const others = state.peoplePicker === 'tags' ? 'tags' : null;
    // Choosing "lock" goes straight on to the recipients. For another audience, an open tags
    // picker stays, and an open recipients picker closes.
    composer.set({ tray: null, peoplePicker: audience === 'lock' ? 'recipients' : others });
  }

  // The picker stays mounted and follows visible. The "everyone" choice is disabled when the
  // configuration keeps posts private.
  return (
    <>
      <ToolButton
        label={
          copy('Audience: ', 'الجمهور: ') +
          pick(part.audience === 'lock' && isForSome ? SELECTED : [english, arabic])
        }
        tint={choosing ? 0.24 : 0.15}
        disabled={state.busy}
        onPress={open}
      >
        <AudienceIcon audience={part.audience} />
      </ToolButton>
      <AudiencePicker
        visible={choosing}
        onDismiss={() => composer.set({ tray: null })}
        options={options}
        value={part.audience}
        onSelect={choose}
        disabled={state.busy}
        disabledAudience={isKeptPrivate(terms.config) ? 'everyone' : undefined}
        lockLabel={isForSome ? SELECTED : ['Only me or selected friends', 'أنا بس أو أصدقاء محددون']}
      />
    </>
  );
}
