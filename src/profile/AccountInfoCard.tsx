/*
 * Fetches the details of one account and shows them in a pop-up card. AccountInfoCard makes the
 * request and the frame, and the answer goes through Loaded to About, which works out seals, teams
 * and the joining date before it draws them. Seals, teams and consoles share one pill, Tag, which
 * differs only in its fill, its label and the mark inside it. The spacing comes from one group of
 * measures, which the three components read through the same hook.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useRemote } from '@/core/data/remote';
import { mediaUrl } from '@/core/mediaUrls';
import { SealMark, sealLabel, sealTint } from '@/core/seals';
import { formatDate } from '@/core/time/dates';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { useCopy } from '@/design/copy';
import { ConsoleIcon } from '@/design/icons/ConsoleIcon';
import { useMeasures } from '@/design/publication/store';
import { Loaded } from '@/design/states/Loaded';
import { Text } from '@/design/Text';
import { useZuiTheme, zuiAlpha } from '@/design/theme';
import { ringColor } from '@/timeline/atoms/kindBadge';
import { FanSeal, isStaff, sealsOf } from './marks';
import { PopUp } from './PopUp';
import { type AccountInfo, profilePath, teamsOf } from './profile';

/**
 * Without `as const` the values would widen to `string`, which the option types of Intl dates do
 * not accept. In Intl's terms these options give, for en-GB, a date such as 5 March 2024.
 */
const LONG_DATE = { day: 'numeric', month: 'long', year: 'numeric' } as const;

/**
 * Holds the two names that pick the group, so that the card, its content and its pills cannot
 * drift apart. It is a hook: call it at the top of a component and use the function it returns for
 * single values.
 */
const useMeasure = () => useMeasures('settings', 'accountInfoSheet');

/** Who an account is: its seals, teams and consoles, and since when it is here. */
export function AccountInfoCard({ handle, close }: { handle: string; close(): void }) {
  const measure = useMeasure();
  const { copy } = useCopy();
  // ProfileScreen passes the loaded profile's username, so the request goes by username even where
  // that screen was opened by an id or as `me`.
  const remote = useRemote<AccountInfo>(`${profilePath(handle)}/account-info`);
  return (
    <PopUp
      onClose={close}
      closeLabel={copy('Close', 'إغلاق')}
      dim={measure('dim')}
      gap={measure('spacing')}
      style={{
        maxWidth: measure('popupWidth'),
        padding: measure('padding'),
        borderRadius: measure('cornerRadius'),
      }}
    >
      <Loaded remote={remote} kind="about">
        {({ info }) => <About info={info} />}
      </Loaded>
    </PopUp>
  );
}

/**
 * For the avatar's ring, staff goes before investor: an account that is both gets the team ring,
 * and one that is neither passes null. Rows of pills without content are left out whole, so that
 * they add no gap to the card.
 */
function About({ info }: AccountInfo) {
  const measure = useMeasure();
  const theme = useZuiTheme();
  const { ar, copy } = useCopy();
  // The defaults stand in for absent fields only. A null would pass through them, so `consoles`
  // has to be a list or be missing, because its length is read below.
  const { name = '', username, consoles = [] } = info;
  const seals = sealsOf(info);
  const teams = teamsOf(info);
  const tags = [styles.tags, { gap: measure('spacing4') }];
  const joined = formatDate(info.joinedAt, ar ? 'ar' : 'en-GB', LONG_DATE);
  return (
    <>
      <View style={[styles.stack, { gap: measure('spacing3') }]}>
        <ZuiAvatar
          name={name}
          imageUri={mediaUrl(info.avatarUrl)}
          ring={ringColor(isStaff(info) ? 'team' : info.verifiedInvestor ? 'investor' : null)}
          metrics={{ size: measure('avatar') }}
        />
        <View style={[styles.stack, { gap: measure('spacing4') }]}>
          <Text role="heading" size={measure('nameSize')} weight="bold" tone="fg" style={styles.centered}>
            {name}
          </Text>
          {!!username && <Text size={14} tone="quiet">{`@${username}`}</Text>}
        </View>
      </View>
      {seals.length > 0 && (
        <View style={tags}>
          {seals.map((shown) => {
            // Worked out once, since the pill's text and the mark inside it must say the same.
            const label = sealLabel(shown, copy);
            return (
              <Tag
                key={shown.seal}
                label={label}
                fill={zuiAlpha(sealTint(shown.seal), measure('tintOpacity'))}
              >
                <SealMark shown={shown} size={18} label={label} />
              </Tag>
            );
          })}
        </View>
      )}
      {teams.length + consoles.length > 0 && (
        <View style={tags}>
          {teams.map((team) => (
            <Tag key={team} label={team} fill={theme.token('bg3')}>
              <FanSeal name={team} />
            </Tag>
          ))}
          {consoles.map((device) => (
            <Tag key={device} label={device} fill={theme.token('bg3')}>
              <ConsoleIcon name={device} size={16} color={theme.token('fg')} />
            </Tag>
          ))}
        </View>
      )}
      <Text size={13} tone="quiet" style={styles.centered}>
        {copy('Member since {date}', 'عضو منذ {date}', { date: joined })}
      </Text>
    </>
  );
}

function Tag({ label, fill, children }: { label: string; fill: string; children: ReactNode }) {
  const measure = useMeasure();
  // Half the height as radius rounds the ends fully: a height of 28 would give 14. As the height
  // is fixed, the label is held to one line.
  const height = measure('tagHeight');
  const shape = {
    height,
    borderRadius: height / 2,
    gap: measure('spacing4'),
    paddingLeft: measure('tagLeading'),
    paddingRight: measure('tagPadding'),
  };
  return (
    <View style={[styles.tag, shape, { backgroundColor: fill }]}>
      {children}
      <Text size={12} weight="semibold" tone="fg" numberOfLines={1}>
        {label}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  stack: { alignItems: 'center' },
  centered: { textAlign: 'center' },
  tags: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center' },
  tag: { flexDirection: 'row', alignItems: 'center' },
});
