/*
 * Draws a poll's options as buttons with their counts, each followed by the faces of those who
 * chose it. The vote goes out by the option's position, and the new counts come back through the
 * props, as none are kept here. Each line of voters measures itself to decide how many faces fit,
 * and unfolds on its own.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { dotted } from '@/core/dotted';
import { mediaUrl } from '@/core/mediaUrls';
import { Action } from '@/design/controls/Action';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { useMeasured } from '@/platform/views/measured';
import { PersonAvatar } from '../PersonAvatar';
import type { PollVoter, PostSocial } from '../postDetail';
import { VOTER, votersInLine } from './crowd';

interface PollVotersProps {
  voters: PollVoter[];
  openProfile(handle: string): void;
}

function PollVoters({ voters, openProfile }: PollVotersProps) {
  // Zero until the line has been measured. votersInLine then works with its minimum of two places,
  // so five voters start as one face and "+4".
  const [width, setWidth] = useState(0);
  // Only ever set to true: an unfolded line stays so until it is unmounted.
  const [expanded, setExpanded] = useState(false);
  const measured = useMeasured((line) => setWidth(line.width));
  // At a width of 300 there is room for floor(304 / 20) = 15 places, so 20 voters give 14 faces
  // and "+6" in the last place, while 15 voters all appear without a button.
  const shown = expanded ? voters.length : votersInLine(voters.length, width);
  return (
    <View {...measured} style={styles.voters}>
      {voters.slice(0, shown).map(({ userId, name, username, avatarUrl }) => (
        <PersonAvatar
          key={userId}
          name={name}
          picture={mediaUrl(avatarUrl)}
          size={VOTER.size}
          onOpen={username ? () => openProfile(username) : undefined}
        />
      ))}
      {shown < voters.length && (
        <Tap
          role="button"
          label={`Show all ${voters.length} voters`}
          onPress={() => setExpanded(true)}
          style={styles.more}
        >
          <Text size={10} tone="quiet">{`+${voters.length - shown}`}</Text>
        </Tap>
      )}
    </View>
  );
}

export interface PollProps extends Pick<PollVotersProps, 'openProfile'> {
  poll: NonNullable<PostSocial['poll']>;
  disabled: boolean;
  onAnswer(optionIndex: number): void;
}

/**
 * An option is known by its index, in the key as in myVote, so the order of the options has to
 * stay fixed. Without a vote no index matches and every button is quiet. Pressing the chosen
 * option again still reports its index.
 */
export function Poll({ poll: { options, myVote }, disabled, onAnswer, openProfile }: PollProps) {
  const { token } = useZuiTheme();
  return (
    <View style={[styles.poll, { borderColor: token('border') }]}>
      {options.map(({ text, count, voters = [] }, index) => (
        <View key={index} style={styles.option}>
          <Action
            label={dotted(text, `${count}`)}
            quiet={myVote !== index}
            selected={myVote === index}
            disabled={disabled}
            onPress={() => onAnswer(index)}
          />
          {voters.length > 0 && <PollVoters voters={voters} openProfile={openProfile} />}
        </View>
      ))}
    </View>
  );
}

/**
 * The gap and the size of the button come from VOTER, by which votersInLine counts the places;
 * other numbers here would make the line wrap or fall short.
 */
const styles = StyleSheet.create({
  poll: { padding: 12, gap: 10, borderBottomWidth: 1 },
  option: { gap: 5 },
  voters: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: VOTER.gap,
    marginHorizontal: 16,
  },
  more: { minWidth: VOTER.size, minHeight: VOTER.size, alignItems: 'center', justifyContent: 'center' },
});
