/*
 * Gives a profile screen its handlers for acting on the person shown, along with their busy flag
 * and error. Relationship steps, the alert bell and opening a chat go through `run`; reports and
 * prayers are sent directly. The profile itself is not edited here: after a successful change it
 * is loaded anew through `remote`.
 */
import { useRouter } from 'expo-router';
import { useCallback, useState } from 'react';
import { useAction } from '@/core/action';
import { playUiSound } from '@/core/audio/sounds';
import type { RemoteData } from '@/core/data/remote';
import { failureMessage, isRefusal } from '@/core/failure';
import { announceAudienceChanged } from '@/core/posting/postEvents';
import { isPushOn } from '@/core/push/registration';
import { useSession } from '@/core/session';
import { useFocusEffect } from '@/core/shell/focusEffect';
import { useInFront } from '@/core/shell/inFront';
import { alert, ask } from '@/design/controls/alert';
import { useReach } from '@/messages/state/reach';
import { mayNotify } from '@/platform/system/notifications';
import { hasAppSettings, openAppSettings } from '@/platform/system/openUrl';
import { stepFor } from './friendship';
import type { Profile, ProfileAnswer, RelationshipAction, ReportReason } from './profile';
import { sendProfileAction } from './sendAction';
import { useOwnWords } from './useOwnWords';

const DID_NOT_WORK = 'That didn’t work. Try again.';

/** What the viewer can do about the person of a profile. One step of the relationship runs at a time. */
export function useProfileActions(
  handle: string,
  remote: RemoteData<ProfileAnswer>,
  dropOlderPosts: () => void,
) {
  const router = useRouter();
  const words = useOwnWords();
  const inFront = useInFront();
  const reach = useReach();
  const { userId } = useSession();
  const { busy, error, run, setError, fail } = useAction();
  const [askingCode, setAskingCode] = useState(false);
  // Whoever comes back has seen it here, or was told of it where they were.
  useFocusEffect(useCallback(() => setError(null), [setError]));

  // Asking for friendship may take two calls. The first, without a code, only opens the prompt and
  // sends nothing; the second brings the code and goes through.
  function relationship(profile: Profile, action: RelationshipAction, friendCode?: string) {
    if (busy) return;
    if (action === 'friend' && profile.requiresFriendCode && !friendCode) {
      setError(null);
      return setAskingCode(true);
    }
    void run(async () => {
      try {
        await sendProfileAction(handle, stepFor(profile, action, friendCode));
      } catch (failure) {
        // The other person was quicker, and what is shown is out of date.
        if (isRefusal(failure)) await remote.refresh();
        // Thrown again so that `run` still learns of the failure. Everything below is skipped as
        // well: no sound, no announcement, and an open code prompt stays open for another try.
        throw failure;
      }
      // Reached only after the server has accepted the step. Older posts are dropped before the
      // reload, so the new answer does not join pages fetched under the previous relationship.
      setAskingCode(false);
      if (action === 'friend') playUiSound('friend_request');
      if (action === 'accept') playUiSound('friend_added');
      announceAudienceChanged();
      dropOlderPosts();
      await remote.reload();
    });
  }

  // Declining leaves the bell switched on, since that was saved before the question. `inSystem`
  // picks the device's settings for this app over the app's own notification page.
  async function offerSettings(inSystem: boolean) {
    const agrees = await ask({
      title: words('Turn notification settings on', 'فعّل إعدادات الإشعارات'),
      message: words(
        "Notifications are off, so this bell won't reach you yet.",
        'الإشعارات موقفة، فما راح يوصلك شي من الجرس.',
      ),
      no: words('Not now', 'مو الحين'),
      yes: words('Open settings', 'افتح الإعدادات'),
    });
    if (!agrees) return;
    if (inSystem) await openAppSettings().catch((failure) => setError(failureMessage(failure)));
    else router.push({ pathname: '/settings/[section]', params: { section: 'notifications' } });
  }

  const postAlert = (profile: Profile) =>
    run(async (wanted) => {
      // The wanted state is sent and not a toggle, so sending it twice ends the same.
      const on = !profile.postAlert;
      await sendProfileAction(handle, { action: 'postAlert', on });
      await remote.reload();
      if (!on) return;
      // Only an explicit false counts as off; a profile without the field counts as on.
      const areAlertsOn = profile.postAlertsEnabled !== false;
      const [isAllowed, isSwitchedOn] = await Promise.all([mayNotify(), isPushOn(userId ?? '')]);
      // The device's settings are offered only if they are what is missing: alerts on, permission
      // denied and such settings available. If alerts are off too, the app's own page comes first.
      // The question is not awaited, so `run` can finish while it is open.
      if ((areAlertsOn && isAllowed && isSwitchedOn) || !wanted()) return;
      // Whatever else is missing has its switch among our own settings.
      void offerSettings(areAlertsOn && !isAllowed && hasAppSettings);
    });

  // Finding the chat takes time, so `wanted` and `inFront` are asked afterwards; otherwise a late
  // answer could push a chat over another screen. Without a chat id nothing opens.
  const message = ({ id }: Profile) =>
    run(
      async (wanted) => {
        const chat = await reach({ userIds: [id] });
        if (chat && wanted() && inFront()) router.push({ pathname: '/chat/[id]', params: { id: chat } });
      },
      { fallback: 'Could not open this conversation.', quiet: true },
    );

  async function reportPassing() {
    const agrees = await ask({
      title: words('Report a passing?', 'تبلغ عن وفاة؟'),
      message: words(
        'Support will contact you and verify it before anything changes.',
        'بيتواصل معك الدعم ويتأكد قبل أي تغيير.',
      ),
      no: words('Cancel', 'إلغاء'),
      yes: words('Send', 'إرسال'),
    });
    if (!agrees) return;
    // The second handler of `then` covers the sending alone; an error from showing the
    // confirmation would not be told as a failed report.
    await sendProfileAction(handle, { action: 'reportPassing' }).then(
      () => alert(words("Sent to Support. We'll be in touch.", 'وصل للدعم، وبنتواصل معك.')),
      (failure) => fail(failure, { fallback: DID_NOT_WORK }),
    );
  }

  function report(reason: ReportReason | 'passing') {
    // 'passing' is not among the reasons of a 'report' action. It is sent as an action of its own,
    // after a confirmation that the other reasons do not ask for.
    if (reason === 'passing') return reportPassing();
    return sendProfileAction(handle, { action: 'report', reason }).then(
      () => alert(words('Report sent', 'تم إرسال البلاغ')),
      (failure) => fail(failure, { onError: () => setError(words(DID_NOT_WORK, 'ما ضبط، جرّب مرة ثانية.')) }),
    );
  }

  // A failed prayer ends quietly: no error is set and the profile is not reloaded.
  const pray = (card: string) =>
    sendProfileAction(handle, { action: 'pray', card }).then(remote.reload, () => {});

  return {
    busy,
    error,
    setError,
    askingCode,
    // The prompt and the page share one error, so closing clears it; a refused code would
    // otherwise leave its message on the profile.
    closeCodePrompt() {
      setError(null);
      setAskingCode(false);
    },
    relationship,
    postAlert,
    message,
    report,
    pray,
  };
}
