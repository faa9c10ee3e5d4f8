/*
 * Draws at most one sheet above the composer and turns a choice in it into a send. The parent
 * decides which sheet is open; a sheet ends by calling close, and without a sheet nothing is
 * drawn. Live location, stickers and songs share a wrapper that sends and closes in one step. The
 * voice sheet instead holds a recording from the composer for as long as it is mounted, and may
 * ask before that is lost.
 */
import { useEffect, useState } from 'react';
import { Action } from '@/design/controls/Action';
import { Field } from '@/design/controls/Field';
import { Notice } from '@/design/controls/Notice';
import { ZuiSheet } from '@/design/controls/Sheet';
import { useCopy } from '@/design/copy';
import { StickerPicker } from '@/media/stickers/StickerPicker';
import { VoiceRecorder } from '@/media/voice/VoiceRecorder';
import type { UnusedTake } from '@/media/voice/voiceSession';
import { useReloadQuestion } from '@/platform/system/reloadQuestion';
import { useLiveLocation } from '../live/useLiveLocation';
import { type SongCandidate, Songs } from '../pickers/Songs';
import { ChatSheet } from '../thread/ChatSheet';
import { mayDeleteRecording } from './askForRecording';
import type { ChatComposer } from './chatComposer';

export type AttachSheet = 'voice' | 'live' | 'stickers' | 'music';

interface AttachSheetsProps {
  composer: ChatComposer;
  voiceLimit: number;
  sheet?: AttachSheet;
  close(): void;
}

/** The sheet that an entry of the attach menu has opened. It closes with the choice. */
export function AttachSheets({ composer, voiceLimit, sheet, close }: AttachSheetsProps) {
  const live = useLiveLocation();
  // A tap starts the send and closes the sheet without waiting for the result, so the outcome of a
  // slow or failed send has to show outside the sheet.
  const closing =
    <Choice extends unknown[]>(send: (...choice: Choice) => unknown) =>
    (...choice: Choice) => {
      void send(...choice);
      close();
    };
  // The time is in seconds: 900 is 15 minutes, 28,800 is 8 hours. Sharing begins when the returned
  // handler runs, not when the button is drawn.
  const shareFor = (seconds: number) =>
    closing(() => composer.follow(() => live.start(composer.chat.id, seconds)));

  switch (sheet) {
    case 'voice':
      return <VoiceSheet composer={composer} limit={voiceLimit} close={close} />;
    case 'live':
      return (
        <ChatSheet title="Share your live location" close={close}>
          <Notice message="Live location updates while Zemb is open and stops by itself at the end." />
          <Action quiet label="15 minutes" onPress={shareFor(900)} />
          <Action quiet label="1 hour" onPress={shareFor(3600)} />
          <Action quiet label="8 hours" onPress={shareFor(28_800)} />
        </ChatSheet>
      );
    case 'stickers':
      return (
        <ZuiSheet visible title="Stickers" onDismiss={close}>
          <StickerPicker onSelect={closing(composer.sendSticker)} />
        </ZuiSheet>
      );
    case 'music':
      return <SongSheet choose={closing(composer.sendSong)} close={close} />;
    default:
      return null;
  }
}

interface VoiceSheetProps {
  composer: ChatComposer;
  limit: number;
  close(): void;
}

/** A tap beside it does not cost what was said. */
function VoiceSheet({ composer, limit, close }: VoiceSheetProps) {
  const { copy } = useCopy();
  // The function itself goes to useState, so later renders do not begin another recording.
  const [spoken] = useState(composer.recordVoice);
  useEffect(() => () => void spoken.leave(), [spoken]);
  const [isUnused, setUnused] = useState(false);
  useReloadQuestion(isUnused);
  // Both 'running' and a take that can be kept make closing ask first. Only the latter goes to
  // spoken.keep; null withdraws the question.
  function follow(take: UnusedTake) {
    setUnused(take !== null);
    if (take === 'running') spoken.drop();
    else if (take) spoken.keep(take);
  }
  // A "no" leaves sheet and take as they are. After a "yes" the drop comes before close, because
  // closing unmounts the sheet and its cleanup then calls leave on the same recording.
  async function closeOrAsk() {
    if (isUnused && !(await mayDeleteRecording(copy))) return;
    if (isUnused) spoken.drop();
    close();
  }
  return (
    <ChatSheet title="Voice message" close={closeOrAsk}>
      <VoiceRecorder
        limit={limit}
        onRecorded={(uri, durationMs) => {
          // Closes directly and not through closeOrAsk, as a take that is being sent needs no
          // question.
          void composer.sendVoice(spoken, { uri, durationMs });
          close();
        }}
        onUnused={follow}
      />
    </ChatSheet>
  );
}

function SongSheet({ choose, close }: { choose(song: SongCandidate): void; close(): void }) {
  const [typed, setTyped] = useState('');
  // Set only on a search, so typing alone does not change the list. It is also the key of Songs,
  // so another query mounts a fresh list.
  const [query, setQuery] = useState('');
  const search = () => setQuery(typed.trim());
  return (
    <ChatSheet title="Share a song" close={close}>
      <Field
        aria-label="Song or artist"
        placeholder="Song or artist"
        returnKeyType="search"
        value={typed}
        onChangeText={setTyped}
        onSubmitEditing={search}
      />
      <Action label="Search" disabled={!typed.trim()} onPress={search} />
      {query !== '' && <Songs key={query} query={query} choose={choose} />}
    </ChatSheet>
  );
}
