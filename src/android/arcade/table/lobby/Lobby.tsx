/*
 * Shows an online table while it waits for its match, drawn from the room value it is handed.
 * Lobby stacks the parts by what the room says of the viewer: seated or not, able to join, able to
 * start. Taps on the seats, on joining and on starting go to the table source, while the timeline
 * post goes straight to the server. The room is not changed here: its next value redraws
 * everything, and the little state kept locally covers the open chat sheet, the chosen variant and
 * what was just sent.
 */
import { useState } from 'react';
import { useAction } from '@/core/action';
import { request } from '@/core/api';
import { ask } from '@/design/controls/alert';
import { counted } from '@/design/sentence';
import { fewestPlayers, GAME_RULES, isArcadeGame, takesBots } from '../../catalogue';
import { ChatInvite } from '../../chat/ChatInvite';
import { Caption, Choices, Slanted, useArcadeCopy } from '../../ui';
import { type ArcadeRoom, roomPath, type SentInvitation, type TableSource } from '../room';
import { CodeCard } from './CodeCard';
import { readyToStart } from './lobbyRules';
import { Seats } from './Seats';
import { useShareCode } from './useShareCode';

interface LobbyProps {
  source: TableSource;
  table: ArcadeRoom;
}

/** An online table before its match: who sits where, how others are asked in, and the start. Only the next step is loud. */
export function Lobby({ source, table }: LobbyProps) {
  const { copy } = useArcadeCopy();
  const share = useShareCode(table.code);
  const { maxPlayers } = table;
  // Bots hold seats too, so they count as taken here, although readyToStart leaves them out.
  const taken = table.seats.length;
  // Compared with null because 0 is a real seat and -1 is the Storyteller's: a check for truth
  // would treat the player in seat 0 as a stranger.
  const seated = table.mySeat !== null;
  // The fee is drawn here only when the viewer cannot join, since WayIn brings its own beside the
  // join button. A spectator caption gives way as soon as the table has a post.
  return (
    <>
      <CodeCard
        code={table.code}
        note={copy('{taken} of {maxPlayers} seated', '{taken} من {maxPlayers} على الطاولة', {
          taken,
          maxPlayers,
        })}
      />
      <Seats source={source} table={table} />
      {!!table.storyteller && <Storyteller table={table} name={table.storyteller} />}
      {!table.canJoin && <Fee table={table} />}
      <Slanted quiet label={share.label} icon="share-outline" onPress={share.run} />
      {seated && <Invite table={table} />}
      {table.allowSpectators && !table.postId && (
        <Caption
          text={copy('Spectators on · posts when the match starts', 'المتفرجين مفعّلين · ينزل منشور لما تبدأ')}
        />
      )}
      {!seated && !table.canJoin && <Caption text={copy('This table is full.', 'الطاولة مليانة.')} />}
      {table.canStart && <Start source={source} table={table} />}
      {seated && !table.canStart && (
        <Caption text={copy('Waiting for the host to start.', 'ننتظر مضيف الطاولة يبدأ.')} />
      )}
      {seated && <TimelinePost table={table} />}
    </>
  );
}

/** Stands below the page: a dozen seats hid it, and who saw no button believed to sit there already. */
export function WayIn({ source, table }: LobbyProps) {
  const { copy } = useArcadeCopy();
  return (
    <>
      <Fee table={table} />
      <Slanted
        label={copy('Join table', 'ادخل الطاولة')}
        icon="enter-outline"
        disabled={source.busy}
        onPress={source.join}
      />
    </>
  );
}

/**
 * A mySeat of -1 marks the viewer as the Storyteller; everyone else, seated or not, reads the
 * name.
 */
const Storyteller = ({ table, name }: { table: ArcadeRoom; name: string }) => {
  const { copy } = useArcadeCopy();
  return (
    <Caption
      text={
        table.mySeat === -1
          ? copy('You are the Storyteller.', 'أنت الراوي.')
          : copy('The Storyteller is {name}.', 'الراوي: {name}.', { name })
      }
    />
  );
};

function Fee({ table }: { table: ArcadeRoom }) {
  const { copy } = useArcadeCopy();
  const fee = table.entryFee;
  // A fee of 0 and a missing fee both draw nothing, so callers need not check first.
  if (!fee) return null;
  return (
    <Caption
      text={
        takesBots(table.game)
          ? copy(
              'Everyone pays {fee} coins at the start. Bots pay nothing into the prize.',
              'كل لاعب يدفع {fee} كوين عند البداية. الروبوتات ما تدفع شي للجائزة.',
              { fee },
            )
          : copy('Everyone pays {fee} coins at the start.', 'كل لاعب يدفع {fee} كوين عند البداية.', { fee })
      }
    />
  );
}

function Invite({ table }: { table: ArcadeRoom }) {
  const { copy } = useArcadeCopy();
  const [open, setOpen] = useState(false);
  // Holds the confirmation of the last invitation, which stays on screen until a later one
  // replaces it.
  const [sent, setSent] = useState<string | null>(null);
  // Passed to ChatInvite as its way out. A null closes it without touching the confirmation of an
  // earlier invitation.
  function close(text: string | null) {
    setOpen(false);
    if (text) setSent(text);
  }
  // ChatInvite is mounted only while open, so whatever state it keeps itself starts anew each
  // time.
  return (
    <>
      <Slanted
        quiet
        label={copy('Invite in chat', 'اعزم في المحادثات')}
        icon="chatbubbles"
        onPress={() => setOpen(true)}
      />
      {!!sent && <Caption text={sent} />}
      {open && <ChatInvite table={table} close={close} />}
    </>
  );
}

function Start({ source, table }: LobbyProps) {
  const { copy } = useArcadeCopy();
  // An unknown game, or one without variants, gives an empty list, and then no choices are drawn.
  const variants = (isArcadeGame(table.game) && GAME_RULES[table.game]) || [];
  // The table's own mode wins, then the first variant, then "". This is read on the first render
  // only: a mode that changes later does not move the choice.
  const [variant, setVariant] = useState(table.state.mode || (variants[0]?.[0] ?? ''));
  // Only people count towards this, so a table filled up with bots can still be unready.
  const ready = readyToStart(table);
  const bots = takesBots(table.game);
  const count = fewestPlayers(table);
  // Shown only for games without bots, where more people are the one way to start.
  const missing = table.storyteller
    ? copy(
        'This game needs {count} players besides the Storyteller.',
        'هذي اللعبة يبي لها {count} لاعبين غير الراوي.',
        { count },
      )
    : copy(
        'This game needs {count} players.',
        counted(count, '', 'هذي اللعبة يبي لها لاعبين اثنين.', 'هذي اللعبة يبي لها {count} لاعبين.', ''),
        { count },
      );
  // With no variant the source gets undefined rather than "".
  const start = (fillBots: boolean) => source.start(fillBots, variant || undefined);
  // Where bots can play, exactly one button is loud. If two people are needed and one is seated,
  // Start is quiet and disabled and the bots' button stands out; when the second sits down, they
  // swap.
  return (
    <>
      {variants.length > 0 && (
        <Choices
          options={variants.map(([value, en, ar]) => [value, copy(en, ar)] as const)}
          value={variant}
          onChange={setVariant}
        />
      )}
      <Slanted
        quiet={!ready && bots}
        label={copy('Start', 'ابدأ')}
        icon="play"
        disabled={source.busy || !ready}
        onPress={() => start(false)}
      />
      {!ready && !bots && <Caption text={missing} />}
      {bots && (
        <Slanted
          quiet={ready}
          label={copy('Start with bots', 'ابدأ مع روبوتات')}
          icon="hardware-chip-outline"
          disabled={source.busy}
          onPress={() => start(true)}
        />
      )}
    </>
  );
}

function TimelinePost({ table }: { table: ArcadeRoom }) {
  const { copy } = useArcadeCopy();
  // Bridges the time between the server's answer and the first room value that carries the postId.
  // It is cleared during render once that value arrives; otherwise the button would stay disabled
  // after the post was deleted.
  const [justPosted, setJustPosted] = useState(false);
  const { busy, error, run } = useAction();
  // From here on the table tells: its post may be deleted again.
  if (justPosted && table.postId) setJustPosted(false);
  const posted = justPosted || !!table.postId;

  // Nothing is sent until the question is answered with yes. The request runs through useAction,
  // which supplies the busy flag and the error drawn below.
  async function post() {
    const agreed = await ask({
      title: copy('Post this table to your timeline?', 'تنشر هذي الطاولة في التايم لاين؟'),
      message: copy('Friends will see it and can join.', 'أصحابك يشوفونها ويقدرون يدخلون.'),
      yes: copy('Post', 'انشر'),
      no: copy('Cancel', 'إلغاء'),
    });
    if (!agreed) return;
    // A room that says nothing about spectators is posted as not allowing them.
    const body: SentInvitation = { audience: 'friends', allowSpectators: table.allowSpectators ?? false };
    const outcome = await run(() => request(`${roomPath(table.id)}/invite-post`, { method: 'POST', body }), {
      fallback: copy('Please try again.', 'حاول مرة ثانية.'),
    });
    // Any outcome but 'done' leaves this false, so the button can be pressed again unless the room
    // already shows a post.
    setJustPosted(outcome === 'done');
  }

  return (
    <>
      <Slanted
        quiet
        label={
          posted
            ? copy('Posted to timeline', 'انتشرت في التايم لاين')
            : copy('Post to timeline', 'انشرها في التايم لاين')
        }
        icon="megaphone"
        disabled={posted || busy}
        onPress={post}
      />
      {/* Not when only the answer was lost. */}
      {!!error && !posted && <Caption text={error} />}
    </>
  );
}
