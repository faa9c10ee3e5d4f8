/*
 * Shows a post's or comment's score between two arrows and reports the viewer's choice. It keeps
 * no state: score and colours change only when the owner passes a new vote.
 */
import { StyleSheet } from 'react-native';
import { Icon, type IconName } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { Box } from '@/platform/views/box';
import { NO_VOTES, type Vote, type VoteValue } from '../postDetail';

export interface VoteControlProps {
  /**
   * Left out, it counts as NO_VOTES.
   */
  vote?: Vote;
  onVote(value: VoteValue): void;
}

/** Up and down around the score. The arrow that the viewer chose takes the vote back. */
export function VoteControl({ vote: { score, mine } = NO_VOTES, onVote }: VoteControlProps) {
  const { token } = useZuiTheme();
  // Reports the vote that is to hold from now on, not a difference. With mine at 1, pressing up
  // reports 0, and pressing down reports -1 at once, without a 0 in between.
  const arrow = (value: VoteValue, label: string, icon: IconName) => (
    <Tap
      role="button"
      label={label}
      selected={mine === value}
      margin={8}
      onPress={() => onVote(mine === value ? 0 : value)}
    >
      <Icon name={icon} size={16} color={token(mine === value ? 'accent-ink' : 'fg3')} />
    </Tap>
  );
  return (
    <Box style={styles.row}>
      {arrow(1, 'Vote up', 'arrow-up')}
      <Text size={12} weight="semibold" tone="quiet">{`${score}`}</Text>
      {arrow(-1, 'Vote down', 'arrow-down')}
    </Box>
  );
}

const styles = StyleSheet.create({ row: { flexDirection: 'row', alignItems: 'center', gap: 8 } });
