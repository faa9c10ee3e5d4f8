/*
 * Draws a sideways row of round tiles for the links that the server sends. The answer passes
 * through `shownLinks`, which drops unusable addresses, and each link that is left gets a title in
 * the reader's language and a mark. A press goes two ways: a path is handed to the caller, and
 * every other address goes to the system.
 */
import { ScrollView, StyleSheet, View } from 'react-native';
import { useRemote } from '@/core/data/remote';
import { ORIGIN } from '@/core/mediaUrls';
import { Icon } from '@/design/controls/Icon';
import { PlainText } from '@/design/controls/PlainText';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Picture } from '@/platform/pictures/picture';
import { openUrl } from '@/platform/system/openUrl';
import { Tap } from '@/platform/touch/tap';
import { useMirror } from '../mirror';
import { type AppLink, markOf, shownLinks } from './appLinks';

/**
 * Tries the link's own picture first and falls back to `markOf`, which has a mark for every link.
 */
function Mark({ link }: { link: AppLink }) {
  const theme = useZuiTheme();
  // Trimmed, so that an address of mere blanks counts as none and the link still gets a glyph or a
  // letter.
  const picture = link.iconUrl?.trim();
  if (picture) {
    return (
      <Picture
        uri={picture.startsWith('/') ? ORIGIN + picture : picture}
        fit="contain"
        style={styles.picture}
      />
    );
  }
  const mark = markOf(link);
  // A mark's colour is either a ready hex value such as "#FF0000" or a name such as "fg", which
  // the theme turns into the colour of the present look.
  const color = mark.color.startsWith('#') ? mark.color : theme.token(mark.color);
  if ('glyph' in mark) return <Icon name={mark.glyph} size={22} color={color} />;
  return <PlainText style={[styles.letter, { color }]}>{mark.letter}</PlainText>;
}

/** The links that the server names. `onAppLink` opens those that stay in the app. */
export function AppLinksRow({ onAppLink }: { onAppLink(path: string): void }) {
  const theme = useZuiTheme();
  const { mirrored, row } = useMirror();
  // Without data, `shownLinks` falls back to an empty list, so the row takes no room until usable
  // links have come.
  const links = shownLinks(useRemote<{ links?: AppLink[] }>('/api/app-links').data?.links);
  if (links.length === 0) return null;
  const tile = { backgroundColor: theme.token('bg3'), borderColor: theme.token('border2') };
  return (
    <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={[styles.links, row]}>
      {links.map((link) => {
        // An Arabic title that is missing or empty gives way to the plain one.
        const title = (mirrored && link.titleAr) || link.title;
        return (
          <Tap
            key={link.id}
            role="link"
            label={title}
            onPress={() =>
              link.url.startsWith('/') ? onAppLink(link.url) : openUrl(link.url).catch(() => {})
            }
            style={styles.link}
            pressedStyle={styles.pressed}
          >
            <View style={[styles.tile, tile]}>
              <Mark link={link} />
            </View>
            <Text size={10} tone="quiet" numberOfLines={1} style={styles.title}>
              {title}
            </Text>
          </Tap>
        );
      })}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  links: { flexGrow: 1, justifyContent: 'center', gap: 16 },
  link: { alignItems: 'center', gap: 6 },
  pressed: { opacity: 0.7 },
  tile: {
    width: 52,
    height: 52,
    borderRadius: 26,
    borderWidth: 1,
    alignItems: 'center',
    justifyContent: 'center',
  },
  picture: { width: 26, height: 26 },
  letter: { fontSize: 21, fontWeight: '700' },
  title: { maxWidth: 70, textAlign: 'center' },
});
