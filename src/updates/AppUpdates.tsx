/*
 * Shows the page from which the Android app updates itself, and a plain version page for desktop.
 * `AppUpdates` keeps no state: `useUpdater` supplies the channel, the installed version, the offer
 * and the progress, and the page turns them into texts and buttons. The reader moves from checking
 * to an offer, a download and finally the install button, each step appearing once the hook
 * reports it. While the hook is busy, the buttons and the channel switch are all disabled.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { Action } from '@/design/controls/Action';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { Page } from '@/design/controls/Page';
import { clientVersion } from '@/design/publication/store';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { BETA_UPDATE_MANIFEST_URL, megabytesOf, type UpdateChannel } from './manifest';
import { useUpdater } from './useUpdater';

/** In English for everybody: the catalogue has no entries for them. */
const TEXTS = {
  heading: 'Keep Zemb up to date',
  introduction: 'Download updates directly from Zemb. Android will ask you before installing.',
  stable: 'Check for updates',
  beta: 'Check for beta builds',
  download: 'Download update',
  install: 'Install update',
  allow: 'Allow Zemb to install updates',
};

/**
 * Sets the order of the buttons. The same channel names are looked up in `TEXTS` for the label of
 * the check button, so a new channel needs an entry in both.
 */
const CHANNELS: [UpdateChannel, string][] = [
  ['stable', 'Stable release'],
  ['beta', 'Beta (Testers)'],
];

/** Keeps the app current without an app store. */
export function AppUpdates({ firstChannel }: { firstChannel: UpdateChannel }) {
  // What remains in `updater` are the actions. They are handed on as bare functions, so they must
  // not rely on `this`.
  const { channel, info, offer, ready, busy, progress, message, ...updater } = useUpdater(firstChannel);
  // A `progress` of null means no download is running; below 100 the percentage is shown, and from
  // 100 on the text speaks of verifying. The check button says "Please wait…" only when busy
  // without progress, as the progress line already explains a download. The last button has one
  // handler for two labels: it offers to allow installing until `info` says that the app can
  // install.
  return (
    <Page title="App updates" compactHeader>
      <ScrollView contentContainerStyle={styles.content}>
        <Text translate role="heading" size={24} weight="bold" tone="fg">
          {TEXTS.heading}
        </Text>
        <Text translate size={15} tone="quiet">
          {TEXTS.introduction}
        </Text>
        <ChannelSwitch channel={channel} disabled={busy} onChoose={updater.chooseChannel} />
        {channel === 'beta' && (
          <Text size={13} tone="quiet">
            {`Beta builds include experimental features for Testers before public release (${BETA_UPDATE_MANIFEST_URL.replace(/^https?:\/\//, '')}).`}
          </Text>
        )}
        {info ? (
          <Text size={15} tone="fg">{`Installed: ${info.versionName} (${info.versionCode})`}</Text>
        ) : (
          <Loading kind="inline" />
        )}
        {!!message && <Notice message={message} />}
        {progress !== null && (
          <Text accessibilityLiveRegion="polite" size={15} tone="fg">
            {progress < 100 ? `Downloading… ${progress}%` : 'Verifying the download…'}
          </Text>
        )}
        <Action
          quiet
          label={busy && progress === null ? 'Please wait…' : TEXTS[channel]}
          disabled={busy}
          onPress={updater.check}
        />
        {offer && (
          <>
            <Text size={17} weight="semibold" tone="fg">
              {`Zemb ${offer.versionName} · ${megabytesOf(offer)}`}
            </Text>
            <Action label={TEXTS.download} disabled={busy} onPress={updater.download} />
          </>
        )}
        {ready && (
          <Action
            label={info?.canInstall ? TEXTS.install : TEXTS.allow}
            disabled={busy}
            onPress={updater.install}
          />
        )}
      </ScrollView>
    </Page>
  );
}

interface ChannelSwitchProps {
  channel: UpdateChannel;
  disabled: boolean;
  onChoose(channel: UpdateChannel): void;
}

/**
 * Keeps no choice of its own: a press reports the channel, and the highlight moves only when the
 * parent passes the new one back.
 */
function ChannelSwitch({ channel, disabled, onChoose }: ChannelSwitchProps) {
  const { token } = useZuiTheme();
  return (
    <View style={styles.channels}>
      {CHANNELS.map(([each, label]) => {
        const on = each === channel;
        // Fill and border take the same accent when chosen, and the border stays in place
        // otherwise, so switching does not shift the layout.
        const look = {
          backgroundColor: token(on ? 'accent' : 'bg2'),
          borderColor: token(on ? 'accent' : 'border'),
        };
        // The chosen channel can still be pressed, so `onChoose` may be called with the channel
        // already in use.
        return (
          <Tap
            key={each}
            role="button"
            selected={on}
            disabled={disabled}
            onPress={() => onChoose(each)}
            style={[styles.channel, look]}
          >
            <Text size={14} weight="semibold" tone={on ? 'on-accent' : 'fg'} style={styles.centered}>
              {label}
            </Text>
          </Tap>
        );
      })}
    </View>
  );
}

/** A desktop build is kept current by its site. */
export function DesktopVersion() {
  // Just names the running version; the updater hook is not used here, so this page starts no
  // check or download.
  return (
    <Page title="App version" compactHeader>
      <View style={styles.content}>
        <Notice message={`Zemb for desktop · ${clientVersion}`} />
      </View>
    </Page>
  );
}

/**
 * `content` serves both pages, as the scroll view's inner style and as a plain view's. In the
 * switch, `flex: 1` gives the channels equal widths, and `minHeight` lets a button grow if its
 * label wraps.
 */
const styles = StyleSheet.create({
  content: { padding: 24, gap: 20 },
  centered: { textAlign: 'center' },
  channels: { flexDirection: 'row', gap: 10 },
  channel: {
    flex: 1,
    minHeight: 44,
    padding: 6,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    borderWidth: 1,
  },
});
