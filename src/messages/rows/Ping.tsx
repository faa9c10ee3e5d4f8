/*
 * Draws a quick reply as a coloured badge, and puts words beside it for a call or a request for
 * money. The kind picks a look from `LOOKS`, and the look gives the colour, the sign and the
 * label.
 */
import { StyleSheet, View } from 'react-native';
import { Icon, type IconName } from '@/design/controls/Icon';
import { Text } from '@/design/Text';

const WHITE = '#FFFFFF';
const RIAL = '﷼';

interface Look {
  colour: string;
  /** Without one, the rial sign. */
  icon?: IconName;
  /** For screen readers, and beside the badge of a ping that asks for something. */
  label: string;
}

/**
 * Kept out of the map because it is the fallback: `yes` and `checkmark` both end here, and so
 * would a kind that the map does not know.
 */
const YES: Look = { colour: '#45a36c', icon: 'checkmark', label: 'Yes' };
const LOOKS = new Map<string, Look>([
  ['call', { colour: '#178dd0', icon: 'call', label: 'Call me' }],
  ['money', { colour: '#2f9e6e', label: 'Send money' }],
  ['nudge', { colour: '#dfaa24', icon: 'help', label: 'Nudge' }],
  ['no', { colour: '#d95349', icon: 'close', label: 'No' }],
]);

/** A quick reply: a round badge in place of words. */
export function Ping({ kind, body }: { kind: string; body: string }) {
  const { colour, icon, label } = LOOKS.get(kind) ?? YES;
  // A call shows its body as it is, in the accent colour, while money gets the sign in front: a
  // body of 500 reads "﷼ 500". With an empty body the label stands alone.
  const call = kind === 'call';
  return (
    <View style={styles.row}>
      <View role="img" aria-label={label} style={[styles.badge, { backgroundColor: colour }]}>
        {icon ? (
          <Icon name={icon} size={24} color={WHITE} />
        ) : (
          <Text size={20} weight="bold" style={styles.sign}>
            {RIAL}
          </Text>
        )}
      </View>
      {(call || kind === 'money') && (
        <View style={styles.words}>
          <Text size={12} tone="quiet">
            {label}
          </Text>
          {body !== '' && (
            <Text size={15} weight="semibold" tone={call ? 'accent' : 'fg'}>
              {call ? body : `${RIAL} ${body}`}
            </Text>
          )}
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { maxWidth: '100%', flexDirection: 'row', alignItems: 'center', gap: 10 },
  badge: { width: 44, height: 44, borderRadius: 22, alignItems: 'center', justifyContent: 'center' },
  sign: { color: WHITE },
  words: { flexShrink: 1, alignItems: 'flex-start' },
});
