/*
 * Lists recent chats and friends to tick, and sends one invitation text either to each ticked
 * entry or to one new group of the ticked persons. The ticks are kept as keys, and the chosen
 * entries are worked out from them on every render. Both buttons go through deliver, which sends
 * to one destination after the other and closes the dialog with a count only when all of them have
 * gone out.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { useAction } from '@/core/action';
import { useRemote } from '@/core/data/remote';
import { mediaUrl, ORIGIN } from '@/core/mediaUrls';
import { toggled } from '@/core/toggled';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { Loading } from '@/design/controls/Loading';
import { counted } from '@/design/sentence';
import { roomContent } from '@/messages/state/content';
import { type Addressee, useReach } from '@/messages/state/reach';
import type { ConversationList } from '@/messages/state/records';
import { Rows } from '@/platform/touch/secondTap';
import type { ArcadeRoom } from '../table/room';
import { Caption, Dialog, PersonChoice, Slanted, useArcadeCopy } from '../ui';
import { type Invitee, inviteesOf, inviteText } from './invitation';

/**
 * Lets inviteesOf run before the list has loaded; the loading sign depends on list.data itself,
 * not on these empty lists.
 */
const NOBODY = { threads: [], recipients: [] };
const AVATAR = { size: 34 };

/** `key` is that of the one person or group who was ticked for it. */
type Destination = Addressee & { key?: string };

/**
 * An invitee with a thread is reached through it; one without is addressed by user id. The key
 * goes along so that deliver can untick the entry.
 */
const chatWith = ({ key, threadId, userId, name }: Invitee): Destination =>
  threadId === undefined ? { key, userIds: [userId], name } : { key, threadId, name };

interface ChatInviteProps {
  table: ArcadeRoom;
  /** With how many invites went out, or null when it was dismissed. */
  close(text: string | null): void;
}

/** Sends the table's code and link into conversations, encrypted like any other message. */
export function ChatInvite({ table, close }: ChatInviteProps) {
  const { copy, pick } = useArcadeCopy();
  const reach = useReach(() => close(null));
  const list = useRemote<ConversationList>('/api/mobile/messages');
  const [keys, setKeys] = useState<string[]>([]);
  const { busy, error, run } = useAction();

  const { chats, friends } = inviteesOf(list.data ?? NOBODY);
  // The order is that of the lists, chats before friends, not that of ticking. A key whose entry
  // has left the list is passed over.
  const chosen = [...chats, ...friends].filter(({ key }) => keys.includes(key));
  const persons = chosen.filter(({ userId }) => userId !== undefined);
  // Entries without a userId cannot join a new group. The Set counts somebody once who was ticked
  // in two rows, so the group button needs two different persons.
  const people = [...new Set(persons.map(({ userId }) => userId!))];
  // A failed sending hides a failed loading, as there is room for one message.
  const problem = error ?? list.error;

  const deliver = (destinations: Destination[]) =>
    run(
      async () => {
        // Built once, so every destination gets the same content.
        const content = roomContent(inviteText(table, ORIGIN));
        for (const to of destinations) {
          // A false answer ends the whole delivery: the dialog stays open, those already reached
          // are unticked, and the rest keep their ticks.
          if (!(await reach(to, content))) return;
          // If it fails for somebody after them, the next try must not invite them again.
          setKeys((held) => held.filter((key) => key !== to.key));
        }
        // Counts destinations, not people: a new group of three is one invite.
        const n = destinations.length;
        close(
          copy(
            n === 1 ? 'Sent {n} invite.' : 'Sent {n} invites.',
            counted(n, 'انرسلت دعوة وحدة.', 'انرسلت دعوتين.', 'انرسلت {n} دعوات.', 'انرسلت {n} دعوة.'),
            { n },
          ),
        );
      },
      { fallback: copy('Could not send. Please try again.', 'ما انرسلت. حاول مرة ثانية.') },
    );

  // Gives false for an empty list, so that its title is not drawn either.
  const section = (title: string, invitees: Invitee[]) =>
    invitees.length > 0 && (
      <View style={{ gap: 4 }}>
        <Caption text={title} />
        <Rows>
          {invitees.map(({ key, name, detail, avatarUrl }) => (
            <PersonChoice
              key={key}
              role="checkbox"
              name={name}
              detail={typeof detail === 'string' ? detail : pick(detail)}
              avatar={<ZuiAvatar silent name={name} imageUri={mediaUrl(avatarUrl)} metrics={AVATAR} />}
              chosen={keys.includes(key)}
              disabled={busy}
              onPress={() => setKeys(toggled(keys, key))}
            />
          ))}
        </Rows>
      </View>
    );

  // Under the list, which may be long, and not at its end: the buttons and what they answer stay in sight.
  const footer = (!!problem || chosen.length > 0) && (
    <>
      {!!problem && <Caption aria-live="polite" text={problem} />}
      {chosen.length > 0 && (
        <Slanted
          label={
            busy
              ? copy('Sending…', 'جاري الإرسال…')
              : copy('Invite selected ({count})', 'اعزم المحددين ({count})', { count: chosen.length })
          }
          icon="send"
          disabled={busy}
          onPress={() => deliver(chosen.map(chatWith))}
        />
      )}
      {people.length > 1 && (
        <Slanted
          label={copy('New group and invite ({count})', 'قروب جديد ودعوة ({count})', {
            count: people.length,
          })}
          icon="people"
          disabled={busy}
          onPress={() => deliver([{ userIds: people, name: persons.map(({ name }) => name).join(', ') }])}
        />
      )}
    </>
  );

  // Loading shows only while there is neither data nor an error, and the notice of nobody to
  // invite needs data. After a failed load the footer's message is therefore all that explains the
  // empty dialog.
  return (
    <Dialog
      tall
      title={copy('Invite in chat', 'اعزم في المحادثات')}
      close={() => close(null)}
      footer={footer}
    >
      {!list.data && !list.error && <Loading />}
      {list.data && chats.length + friends.length === 0 && (
        <Caption
          text={copy('Nobody to invite yet. Share the code instead.', 'ما فيه أحد تعزمه لسا. شارك الكود.')}
        />
      )}
      {section(copy('Recent chats and groups', 'آخر المحادثات والقروبات'), chats)}
      {section(copy('Friends', 'الأصحاب'), friends)}
    </Dialog>
  );
}
