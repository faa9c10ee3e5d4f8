/*
 * Lays out the account's privacy switches, then the location and saved places cards and a link to
 * the Message PIN page. A SavedSwitch turns its new value into a command for the form, while a
 * ProfileSwitch names the field it changes. The staff card goes its own way: it reads and posts
 * PREFERENCES itself and borrows only the form's run and busy.
 */
import { useState } from 'react';
import { request } from '@/core/api';
import { useRemote } from '@/core/data/remote';
import { PREFERENCES, type SentPreferences } from '@/core/preferences/preferenceMerge';
import { Action } from '@/design/controls/Action';
import { useCopy } from '@/design/copy';
import { openAppLink } from '@/messages/text/openAppLink';
import { Note, ProfileSwitch, SavedSwitch, SettingsCard, ToggleRow } from '../form/rows';
import { SAVED, type SectionProps, type SettingsForm } from '../form/useSettingsForm';
import { LocationCard, SavedPlacesCard } from './LocationCards';

/** The one switch that moves before the server has answered: it is no field of the account's settings. */
function StaffCard({ form }: { form: SettingsForm }) {
  // The stored value is typed unknown, so only a literal true counts as on; anything else, or an
  // answer that has not come yet, shows as off.
  const stored = useRemote<{ settings: { hideViewsFromNonFriends?: unknown } }>(PREFERENCES).data;
  // Undefined until the switch is first moved, after which it wins over the stored value, false
  // included. In the row below, === binds tighter than ??, so it reads as flipped ?? (stored value
  // === true).
  const [flipped, setFlipped] = useState<boolean>();

  async function toggleHideViews(value: boolean) {
    // The switch moves inside the run, ahead of the request, and stays there only if the outcome
    // is 'done'.
    const outcome = await form.run(async () => {
      setFlipped(value);
      const body: SentPreferences = { settings: { hideViewsFromNonFriends: value } };
      await request(PREFERENCES, { method: 'POST', body, again: true, chooses: 'hideViews' });
      return SAVED;
    });
    // A boolean has just one other value, so !value is what the switch showed before: turned on
    // without success, it goes to true and back to false.
    if (outcome !== 'done') setFlipped(!value);
  }

  return (
    <SettingsCard title="Staff">
      <ToggleRow
        label="Hide my views"
        detail="You won't appear among the viewers of posts by people who aren't your friends."
        value={flipped ?? stored?.settings.hideViewsFromNonFriends === true}
        disabled={form.busy}
        onChange={toggleHideViews}
      />
    </SettingsCard>
  );
}

export function PrivacySection({ form, settings }: SectionProps) {
  const { copy } = useCopy();
  // While canMakePublic is false, the private profile switch shows isPrivate but cannot be moved
  // in either direction. user.isAdmin decides whether StaffCard is mounted at all, so for others
  // its PREFERENCES are not read here.
  const { user, privacy, extras } = settings;
  // A missing value is treated in two ways, to be kept apart. Where ?? true stands, the switch is
  // drawn and shown as on. Where a card tests !== undefined, a missing field removes the card,
  // while false keeps it with the switch off; a plain truth test there would hide the switch as
  // soon as it was turned off.
  return (
    <>
      <SettingsCard title="Privacy">
        <SavedSwitch
          form={form}
          label="Private profile"
          value={privacy.isPrivate}
          disabled={!privacy.canMakePublic}
          command={(isPrivate) => ({ action: 'privacy', isPrivate })}
        />
        <ProfileSwitch
          form={form}
          name="sharePhotoChanges"
          label="Share profile photo changes"
          value={extras.sharePhotoChanges ?? true}
        />
      </SettingsCard>
      <SettingsCard title="Share cards">
        <SavedSwitch
          form={form}
          label="Show username on share cards"
          value={privacy.shareCardUsername ?? true}
          command={(show) => ({ action: 'shareCardUsername', show })}
        />
      </SettingsCard>
      <SettingsCard title={copy('Post sharing', 'مشاركة الزمبات')}>
        <SavedSwitch
          form={form}
          label={copy('Allow friends to share my posts', 'السماح للأصحاب بمشاركة زمباتي')}
          value={privacy.allowRezemb ?? true}
          command={(allow) => ({ action: 'allowRezemb', allow })}
        />
        <Note>
          {copy(
            'Friends can repeat your text posts on their timeline, or send them to a chat as a card. It applies to new ones only.',
            'الأصحاب يقدرون يعيدون نشر ثوتاتك النصية على تايم لاينهم، أو يرسلونها في محادثة كبطاقة. ينطبق على الجديد بس.',
          )}
        </Note>
      </SettingsCard>
      {privacy.allowFriendRequests !== undefined && (
        <SettingsCard title="Friend requests">
          <SavedSwitch
            form={form}
            label="Allow friend requests"
            value={privacy.allowFriendRequests}
            command={(allow) => ({ action: 'allowFriendRequests', allow })}
          />
          <Note>
            When off, nobody can send you new friend requests. Your current friends stay as they are.
          </Note>
        </SettingsCard>
      )}
      {privacy.teamReplyProfileTappable !== undefined && (
        <SettingsCard title="Zemb Team">
          <SavedSwitch
            form={form}
            label="Open my profile from Zemb Team replies"
            value={privacy.teamReplyProfileTappable}
            command={(tappable) => ({ action: 'teamReplyProfileTappable', tappable })}
          />
          <Note>
            When you reply to members on official Zemb announcements, they can tap your name to view your
            profile. Turn off to keep it non-tappable.
          </Note>
        </SettingsCard>
      )}
      {privacy.showCircleAdds !== undefined && (
        <SettingsCard title="Inner Circle">
          <SavedSwitch
            form={form}
            label="Friends can see I added them"
            value={privacy.showCircleAdds}
            command={(show) => ({ action: 'showCircleAdds', show })}
          />
          <Note>
            When you add a friend to your Inner Circle, they can see your name. Off, you are only counted.
          </Note>
        </SettingsCard>
      )}
      {user.isAdmin && <StaffCard form={form} />}
      <LocationCard form={form} settings={settings} />
      <SavedPlacesCard form={form} settings={settings} />
      <SettingsCard title="Message PIN">
        <Action quiet label="Message PIN" onPress={() => openAppLink('/settings/message-pin')} />
      </SettingsCard>
    </>
  );
}
