/*
 * Draws an icon, a title and a text over a row of buttons, the last of which opens the settings.
 * It holds no state and no condition of its own, so whoever renders it decides whether it shows.
 * Buttons passed as children stand before the settings button and keep their own handlers.
 */
import { useRouter } from 'expo-router';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Action } from '@/design/controls/Action';
import { Icon, type IconName } from '@/design/controls/Icon';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';

interface KeyCardProps {
  icon: IconName;
  title: string;
  text: string;
  /** Names the button that opens the Message PIN's settings. */
  label: string;
  /** Further buttons. */
  children?: ReactNode;
}

/** A card above the conversations that leads to the settings of the Message PIN. */
export function KeyCard({ icon, title, text, label, children }: KeyCardProps) {
  const theme = useZuiTheme();
  const router = useRouter();
  // The section fills the bracketed part of the route, which gives /settings/message-pin.
  const openSettings = () =>
    router.push({ pathname: '/settings/[section]', params: { section: 'message-pin' } });
  return (
    <View style={[styles.card, { backgroundColor: theme.token('bg2'), borderColor: theme.token('border') }]}>
      <View style={styles.row}>
        <Icon name={icon} size={22} color={theme.token('accent-ink')} />
        <View style={styles.texts}>
          <Text size={15} weight="semibold" tone="fg">
            {title}
          </Text>
          <Text size={13} tone="quiet">
            {text}
          </Text>
        </View>
      </View>
      <View style={[styles.row, styles.buttons]}>
        {children}
        <Action label={label} onPress={openSettings} />
      </View>
    </View>
  );
}

/**
 * In the button row, buttons comes after row in the style array, so its gap of 8 replaces the 12.
 */
const styles = StyleSheet.create({
  card: { marginHorizontal: 16, marginVertical: 8, padding: 16, gap: 12, borderRadius: 18, borderWidth: 1 },
  row: { flexDirection: 'row', gap: 12 },
  texts: { flex: 1, gap: 4 },
  buttons: { justifyContent: 'flex-end', gap: 8 },
});
