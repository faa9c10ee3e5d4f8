/*
 * Lists a post's viewers in a sheet, each with their reaction and a mark if they took a
 * screenshot. The list is fetched from the given endpoint, split in two by that mark, and both
 * halves go through the same row renderer. Pressing a row closes the sheet and passes the handle
 * to the owner, who does the navigation.
 */
import { ScrollView, StyleSheet } from 'react-native';
import { useRemote } from '@/core/data/remote';
import { mediaUrl } from '@/core/mediaUrls';
import { shownName } from '@/core/shownName';
import { ZuiAvatar } from '@/design/controls/Avatar';
import { Icon } from '@/design/controls/Icon';
import { ZuiSheet } from '@/design/controls/Sheet';
import { useCopy } from '@/design/copy';
import { ReactionFace } from '@/design/icons/ReactionFace';
import { Loaded } from '@/design/states/Loaded';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import type { Seer } from '@/timeline/post';

export interface PostViewersSheetProps {
  /**
   * Has to answer with an object that holds `seers`, oldest first, since the order is turned round
   * below.
   */
  endpoint: string;
  /**
   * Passed on unchanged to each reaction's face.
   */
  chickens: boolean;
  onClose(): void;
  onOpen(handle: string): void;
}

/**
 * Takes a single string as its child, so the translated copy goes in whole.
 */
const Heading = ({ children }: { children: string }) => (
  <Text role="heading" size={12} weight="semibold" tone="quiet" style={styles.heading}>
    {children}
  </Text>
);

/** Everybody who saw a post, latest first, after those who took a screenshot. */
export function PostViewersSheet({ endpoint, chickens, onClose, onOpen }: PostViewersSheetProps) {
  const { token } = useZuiTheme();
  const { copy } = useCopy();
  const remote = useRemote<{ seers: Seer[] }>(endpoint);

  // The handle is split off first, so shownName works from the other fields alone. A viewer
  // without a handle keeps a row, but it is disabled as there is no profile to open. The reaction
  // doubles as the row's hint, and a null one becomes undefined.
  const viewer = ({ username, ...seer }: Seer) => (
    <Tap
      key={seer.userId}
      role="button"
      label={shownName(seer)}
      hint={seer.emoji ?? undefined}
      disabled={!username}
      onPress={() => {
        // Closed first, so that the sheet is not left open over the profile or on the screen
        // behind it.
        onClose();
        if (username) onOpen(username);
      }}
      style={styles.row}
    >
      <ZuiAvatar
        name={shownName(seer)}
        imageUri={mediaUrl(seer.avatarUrl ?? seer.image)}
        metrics={{ size: 36 }}
      />
      <Text numberOfLines={1} size={14} weight="semibold" tone="fg" style={styles.name}>
        {shownName(seer)}
      </Text>
      {seer.screenshotted && <Icon name="camera" size={16} color={token('fg3')} />}
      {seer.emoji && <ReactionFace kind={seer.emoji} size={18} chickens={chickens} />}
    </Tap>
  );

  return (
    <ZuiSheet visible onDismiss={onClose} title={copy('Viewers and reactions', 'المشاهدات والتفاعلات')}>
      <Loaded remote={remote}>
        {({ seers }) => {
          // filter makes a new array, so reversing it in place leaves the fetched list untouched;
          // reversing `seers` itself would flip it on every render. Of a, b, c, d, where b and d
          // took a screenshot, this gives d, b and the next line c, a.
          const takers = seers.filter((seer) => seer.screenshotted).reverse();
          const others = seers.filter((seer) => !seer.screenshotted).reverse();
          // The headings exist only to tell the two groups apart, so without any screenshot the
          // list runs plain.
          return (
            <ScrollView contentContainerStyle={styles.list}>
              {takers.length > 0 && (
                <>
                  <Heading>{copy('Took a screenshot', 'صوّروا الثوت')}</Heading>
                  {takers.map(viewer)}
                  <Heading>{copy('Everyone else', 'الباقين')}</Heading>
                </>
              )}
              {others.map(viewer)}
            </ScrollView>
          );
        }}
      </Loaded>
    </ZuiSheet>
  );
}

const styles = StyleSheet.create({
  list: { gap: 4 },
  heading: { paddingTop: 4, textAlign: 'left' },
  row: { minHeight: 48, flexDirection: 'row', alignItems: 'center', gap: 12 },
  name: { flex: 1, textAlign: 'left' },
});
