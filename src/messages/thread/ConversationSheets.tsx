/*
 * Renders whichever sheet the parent names in `shown`, or nothing while it is null. The items of
 * the menu either switch `shown` to another sheet, or close the sheet first and then call the
 * thread actions. Each of those actions is handed a function that runs it again, so that a repeat
 * also does what follows a success.
 */
import { router } from 'expo-router';
import { useBegun } from '@/core/data/begun';
import { useGoBack } from '@/core/shell/goBack';
import { Action } from '@/design/controls/Action';
import { alert, ask } from '@/design/controls/alert';
import { Field } from '@/design/controls/Field';
import { useCopy } from '@/design/copy';
import { english } from '@/design/sentence';
import { hasUnsent } from '../compose/chatComposer';
import type { ThreadAction } from '../state/records';
import { ChatSheet } from './ChatSheet';
import { MessageSearch } from './MessageSearch';
import { actOnThread, hideThread } from './threadActions';
import type { ThreadStore } from './threadStore';

export type ConversationSheet = 'menu' | 'search' | 'rename';

export interface ConversationSheetsProps {
  chat: ThreadStore;
  shown: ConversationSheet | null;
  show(sheet: ConversationSheet | null): void;
  scrollTo(messageId: string): void;
}

/** The menu of the whole conversation, and the sheets that it leads to. */
export function ConversationSheets({ chat, shown, show, scrollTo }: ConversationSheetsProps) {
  const { thread } = chat.store.use();
  const goBack = useGoBack();
  const { copy } = useCopy();
  const close = () => show(null);

  // By default the repeat is the same action alone. A caller with work to do afterwards passes its
  // own function: `report` still gives its alert on a repeat, and the rename still forgets the
  // typed name.
  function act(action: ThreadAction, again: () => unknown = () => act(action)) {
    close();
    return actOnThread(chat, action, again);
  }

  async function report() {
    if (await act({ action: 'report', reason: 'other', followUp: 'none' }, report))
      alert(copy('Report sent', 'تم إرسال البلاغ'));
  }

  function visit(handle: string) {
    close();
    router.push({ pathname: '/profile/[handle]', params: { handle } });
  }

  async function hide() {
    close();
    // Taken before the question and the request, as both take time. Someone who has gone to
    // another screen meanwhile is not sent back from there.
    const focused = chat.sameFocus();
    const message = hasUnsent(chat.id)
      ? copy(
          'Only your copy will be hidden. What has not been sent yet will be deleted.',
          'بتختفي نسختك بس، واللي ما انرسل لسا راح ينحذف.',
        )
      : 'Only your copy will be hidden.';
    if (!(await ask({ title: 'Hide this conversation?', message, yes: 'Hide', destructive: true }))) return;
    if ((await hideThread(chat, hide)) && focused()) goBack();
  }

  // The returns stand below the hooks, which must run in the same order on each render, whatever
  // is shown.
  if (!shown) return null;
  if (shown === 'search') return <MessageSearch chat={chat} close={close} scrollTo={scrollTo} />;
  if (shown === 'rename') {
    return (
      <Rename
        place={chat.path}
        current={thread?.groupName ?? ''}
        save={(name, again) => act({ action: 'rename_group', name }, again)}
        close={close}
      />
    );
  }
  // A group has no single other person, so `handle` stays undefined there and the menu leaves out
  // the visit.
  const person = thread?.isGroup ? undefined : thread?.otherUser;
  const handle = person?.username;
  return (
    <ChatSheet title="Conversation" close={close}>
      {handle && (
        <Action quiet label={english('Visit {name}', { name: person.name })} onPress={() => visit(handle)} />
      )}
      <Action quiet label="Search messages" onPress={() => show('search')} />
      {thread?.isGroup && <Action quiet label="Rename group" onPress={() => show('rename')} />}
      <Action quiet label="Pin conversation" onPress={() => act({ action: 'pin', pinned: true })} />
      <Action quiet label="Report" onPress={report} />
      <Action quiet label="Hide conversation" onPress={hide} />
    </ChatSheet>
  );
}

interface RenameProps {
  place: string;
  current: string;
  /** Answers whether it was saved. */
  save(name: string, again: () => unknown): Promise<boolean>;
  close(): void;
}

function Rename({ place, current, save, close }: RenameProps) {
  // The key carries the path of the chat, so that a name begun for one group does not turn up in
  // another.
  const { fields, change, forget } = useBegun(`name of ${place}`, { name: current });
  // The field keeps what was typed, while the trimmed name is what counts: ' Team ' is saved as
  // 'Team', and spaces alone give '', which disables the button.
  const name = fields.name.trim();
  async function rename() {
    // The typed name is forgotten only after a successful save, so a failed one leaves it to be
    // tried again.
    if (await save(name, rename)) forget();
  }
  return (
    <ChatSheet title="Rename group" close={close}>
      <Field
        aria-label="Group name"
        placeholder="Group name"
        maxLength={80}
        value={fields.name}
        onChangeText={(typed) => change({ name: typed })}
      />
      <Action label="Save" disabled={!name} onPress={rename} />
    </ChatSheet>
  );
}
