/*
 * Lets a player choose whom to mention before a result is posted, and hands the chosen usernames
 * on.
 */
import { useState } from 'react';
import { toggled } from '@/core/toggled';
import { Dialog, PersonChoice, Slanted, useArcadeCopy } from '../../ui';
import type { ArcadeSeat } from '../room';

interface MentionDialogProps {
  players: ArcadeSeat[];
  post(usernames: string[]): void;
  close(): void;
}

export function MentionDialog({ players, post, close }: MentionDialogProps) {
  const { copy } = useArcadeCopy();
  // Starts empty, and continuing like that is allowed: the post then mentions nobody. Usernames
  // identify the rows, so the caller passes only seats that have one. Closing the dialog drops the
  // choice.
  const [chosen, setChosen] = useState<string[]>([]);
  return (
    <Dialog title={copy('Mention players (optional)', 'منشن اللاعبين (اختياري)')} close={close}>
      {players.map(({ name, username = '' }) => (
        <PersonChoice
          key={username}
          role="switch"
          name={name}
          detail={`@${username}`}
          chosen={chosen.includes(username)}
          onPress={() => setChosen(toggled(chosen, username))}
        />
      ))}
      <Slanted label={copy('Continue', 'كمّل')} icon="arrow-forward" onPress={() => post(chosen)} />
    </Dialog>
  );
}
