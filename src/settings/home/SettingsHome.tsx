/*
 * Puts the settings home together from what the server sends, the published layout and a few fixed
 * rows, and carries out what its rows ask for. A press on a row ends either in `open`, for a path,
 * or in `action`, for a deed on the spot. Failures of both come back through `say`, which shows
 * them at the head of the list. Signing out has a path of its own: unsent work is sent first, what
 * remains is named in a question, and the session ends after a yes.
 */
import { type ErrorBoundaryProps, router } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { sendBeforeSignOut } from '@/android/offline/leftovers';
import { useAction } from '@/core/action';
import { requestErrorDetail } from '@/core/api';
import { useRefreshWhenShown } from '@/core/data/refreshWhenShown';
import { type RemoteData, useRemote } from '@/core/data/remote';
import { failureMessage } from '@/core/failure';
import { onPosted } from '@/core/posting/postEvents';
import { useSession } from '@/core/session';
import { serverNow } from '@/core/time/serverNow';
import { Action } from '@/design/controls/Action';
import { ask } from '@/design/controls/alert';
import { Notice } from '@/design/controls/Notice';
import { Page } from '@/design/controls/Page';
import { useCopy } from '@/design/copy';
import { usePageAccess } from '@/design/pages/pageAccess';
import { refreshDesign } from '@/design/publication/refresh';
import type { SettingsHomeRow } from '@/design/publication/settingsLayout';
import { livePages, settingsHomeLayout } from '@/design/publication/store';
import { type MessagesState, useMessages } from '@/messages/state/messages';
import { openAppLink } from '@/messages/text/openAppLink';
import { clearPictureCaches } from '@/platform/pictures/pictureCache';
import { HiddenEndNote, useHiddenEndNote } from '@/timeline/endNote/EndNote';
import {
  type AccountSettings,
  defaultEndNote,
  END_NOTES_PATH,
  type EndNoteSettings,
  SETTINGS_PATH,
} from '../accountSettings';
import { type LinkRow, RowsCard } from '../RowsCard';
import { AccountCard, AccountCardOutline } from './AccountCard';
import { AppLinksRow } from './AppLinksRow';
import { DEFAULT_SETTINGS_HOME_LAYOUT, SETTINGS_ICONS } from './layout';
import { unsentNotice } from './unsent';

const END_NOTE_TRAVEL = 60;

/**
 * The bare label stands until the messages are ready, since before that the row cannot say whether
 * a PIN is set.
 */
function pinLabel({ ready, pinProtected }: MessagesState): string {
  if (!ready) return 'Message PIN';
  return pinProtected ? 'Message PIN is enabled' : 'Set a Message PIN';
}

/**
 * Draws nothing while there is no error. `what` names the part that failed, in front of the
 * detail, and the retry reloads that same part, so each failed request can be tried again by
 * itself.
 */
function Failure({ of, what }: { of: RemoteData<unknown>; what?: string }) {
  if (!of.errorDetail) return null;
  return <Notice message={what ? `${what} · ${of.errorDetail}` : of.errorDetail} retry={of.reload} />;
}

/** The way to every setting, and to what stands beside the app. */
export function SettingsHome() {
  const chooser = useCopy();
  const { ar, copy } = chooser;
  const session = useSession();
  const leaving = useAction();
  const messages = useMessages();
  const settings = useRemote<AccountSettings>(SETTINGS_PATH);
  const endNotes = useRemote<EndNoteSettings>(END_NOTES_PATH);
  const { canSee, features } = usePageAccess();
  // `serverNow` is passed uncalled, so React asks it once, on the first render. The list of live
  // pages is then measured against one moment and does not change under the reader with every
  // render.
  const [shownAt] = useState(serverNow);
  const [message, setMessage] = useState('');
  const list = useRef<ScrollView>(null);
  // Until the note's settings have come, or if they fail to come, the default note in the reader's
  // language stands in.
  const endNote = useHiddenEndNote(
    settings.data?.user.id,
    END_NOTE_TRAVEL,
    endNotes.data?.settings ?? defaultEndNote(ar),
  );
  // The name, the photo and the note are changed on the pages that this one leads to.
  useRefreshWhenShown(() => {
    endNotes.reload();
    settings.refresh();
  });
  // A portrait may only be up once its owner has come here.
  useEffect(() => onPosted(settings.refresh), [settings.refresh]);

  // The notice stands near the head of the list. Without the scroll, a press on a row far down
  // would seem to do nothing.
  function say(text: string) {
    setMessage(text);
    list.current?.scrollTo({ y: 0 });
  }

  // The common way for layout rows, app links and live pages, whose paths come from outside this
  // component. A path that `openAppLink` refuses by throwing becomes a notice here, so callers
  // need no catch for it.
  function open(path: string) {
    // Closed to the links that people send each other, but not to this page.
    if (path === '/arcade') return router.push(path);
    try {
      openAppLink(path);
    } catch (failure) {
      say(failureMessage(failure, 'This destination is unavailable.'));
    }
  }

  // Does nothing for a kind it does not know or for a row without one. A failure of the clearing
  // is left to the caller, and "Cache cleared." is said after both steps have gone through.
  async function action(kind: SettingsHomeRow['do']) {
    if (kind === 'tour') openAppLink('/tour');
    if (kind === 'report') openAppLink('/settings/report');
    if (kind === 'clearCache') {
      await clearPictureCaches();
      await refreshDesign(true);
      say('Cache cleared.');
    }
  }

  // The order matters: what can still be sent goes first, so that the question names just what is
  // left. Without a user id both steps are skipped, and the question comes without a warning.
  async function signOut() {
    const { userId } = session;
    if (userId) await sendBeforeSignOut(userId);
    // If what is left cannot be read, the question still warns in general terms. An empty text
    // here would tell the person that nothing is at stake.
    const untold = () => copy('What has not been sent yet would be deleted.', 'اللي ما انرسل لسا راح ينحذف.');
    const unsent = userId ? await unsentNotice(userId, chooser).catch(untold) : '';
    // `unsentNotice` gives an empty text when nothing is left; the question then gets no message
    // at all.
    const message = unsent || undefined;
    if (await ask({ title: 'Sign out of Zemb?', message, yes: 'Sign out', destructive: true }))
      await session.signOut();
  }

  const language = ar ? 'ar' : 'en';
  // Turns a row of the layout into one that `RowsCard` can draw. The cache row takes its label
  // from here whatever the layout says, a row without a title reads "Open", and one without an
  // icon gets the trash glyph, which suits the default cache row.
  const layoutRow = ({ title, icon, go, do: kind }: SettingsHomeRow): LinkRow => ({
    label: kind === 'clearCache' ? copy('Clear cache', 'مسح ذاكرة التخزين') : (title?.[language] ?? 'Open'),
    glyph: icon ? SETTINGS_ICONS.get(icon) : 'trash-outline',
    // If a row has both, `go` wins over `do`. Nobody awaits a press, so a failed action has to be
    // caught here to reach the reader.
    onPress: () => (go ? open(go) : action(kind).catch((failure) => say(failureMessage(failure)))),
  });
  // These rows stand outside the published layout, so they remain whatever groups it has. The live
  // pages come last, each one if it asks for a place in the settings and this account may see it.
  const more: LinkRow[] = [
    {
      label: copy('App updates', 'تحديثات التطبيق'),
      glyph: 'arrow-down-circle',
      onPress: () => router.push('/updates'),
    },
    {
      label: copy('Zemb Arcade', 'أركيد زمب'),
      glyph: 'game-controller',
      onPress: () => open('/arcade'),
    },
    { label: pinLabel(messages), glyph: 'lock-closed', onPress: () => open('/settings/message-pin') },
    ...livePages(shownAt)
      .filter((page) => page.showInSettings && canSee(page))
      .map(
        ({ slug, title, titleAr }): LinkRow => ({
          label: (ar && titleAr) || title,
          glyph: 'document-text',
          onPress: () => open(`/page/${slug}`),
        }),
      ),
  ];

  // Data decides before loading does: once the settings are there, the card stays up during a
  // later refresh. The outline shows during a load without data, and after a failed first load the
  // notice with its retry stands alone.
  return (
    <Page compactHeader title="Settings">
      <ScrollView ref={list} {...endNote.events} contentContainerStyle={styles.list}>
        {settings.data && <AccountCard settings={settings.data} />}
        {!settings.data && settings.loading && <AccountCardOutline />}
        <Failure of={settings} />
        <Failure of={endNotes} what={ar ? 'نهاية الإعدادات' : 'Settings end note'} />
        <Failure of={features} what={copy('Account features', 'ميزات الحساب')} />
        {!!message && <Notice message={message} />}
        {(settingsHomeLayout() ?? DEFAULT_SETTINGS_HOME_LAYOUT).groups.map(({ title, rows }, index) => (
          <RowsCard key={index} title={title[language]} rows={rows.map(layoutRow)} />
        ))}
        <RowsCard title={copy('More', 'المزيد')} rows={more} />
        <AppLinksRow onAppLink={open} />
        <Action
          label="Sign out"
          disabled={session.loading || leaving.busy}
          onPress={() => leaving.run(signOut)}
        />
      </ScrollView>
      <HiddenEndNote note={endNote.note} bottom={36} />
    </Page>
  );
}

/** Stands in place of the settings home when it cannot be drawn. */
export function SettingsFailure({ error, retry }: ErrorBoundaryProps) {
  return (
    <Page compactHeader title="Settings">
      <Notice message={requestErrorDetail(error)} retry={retry} />
    </Page>
  );
}

// The room at the foot is the end note's.
const styles = StyleSheet.create({ list: { padding: 16, paddingBottom: 96, gap: 20 } });
