/*
 * Draws one title of a list: a tap opens its page, and a long press opens a menu of quick actions.
 * Each action is sent to the path of the title, and when it succeeds the list is told through
 * onChanged. The tile keeps no copy of watched or favorited, so its menu shows a change only once
 * the list passes new props down.
 */
import { useRouter } from 'expo-router';
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { dotted } from '@/core/dotted';
import { useTries } from '@/core/outgoing/tries';
import { BarMenu, type BarMenuItem } from '@/design/controls/BarMenu';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import { Poster } from '../Poster';
import { sendTitleAction } from '../title/sendAction';
import { type TitleAction, titlePath, titleRoute } from '../title/titleDocument';
import { kindName } from '../words';
import type { ListEntry } from './watchLists';

export interface DeskTileProps {
  item: ListEntry;
  size: number;
  watched: boolean;
  favorited: boolean;
  onChanged(): void;
}

/** A title in a list. Holding it offers what its page would. */
export function DeskTile({ item, size, watched, favorited, onChanged }: DeskTileProps) {
  const { kind, targetId, title, year, posterPath } = item;
  const router = useRouter();
  const { token } = useZuiTheme();
  // The place on the screen to which the menu is anchored.
  const tile = useRef<View>(null);
  const [open, setOpen] = useState(false);
  const tries = useTries();

  const path = titlePath(kind, targetId);
  // A failure is not told: the list stays as it is.
  const follow = (sent: Promise<unknown>) => void sent.then(onChanged, () => {});
  // Sends nothing yet: it returns the handler that will. The rows of the menu can therefore be
  // built on each render without causing a request.
  const send = (body: TitleAction) => () => follow(sendTitleAction(path, body));
  // Whoever chooses it again after a failure still means the one viewing.
  const rewatch = () => follow(tries.run((headers) => sendTitleAction(path, { action: 'rewatch' }, headers)));
  // A show is finished with "completed" and a film with "watched". The row sets this status and
  // does not toggle it.
  const finish = send({ action: 'status', status: kind === 'show' ? 'completed' : 'watched' });
  // Sends the value that is wanted, worked out from the prop, and not a request to flip. Sending
  // it twice from the same render asks for the same state twice.
  const toggle = send({ action: 'favorite', value: !favorited });
  const rows: BarMenuItem[] = [
    { label: 'Watched', icon: 'checkmark-circle-outline', checked: watched, onPress: finish },
    favorited
      ? { label: 'Remove from favorites', icon: 'heart-dislike-outline', checked: true, onPress: toggle }
      : { label: 'Favorite', icon: 'heart-outline', onPress: toggle },
    {
      label: 'Watch list',
      icon: 'bookmark-outline',
      onPress: send({ action: 'status', status: 'watchlist' }),
    },
  ];
  // Added only to a title that counts as watched, as there is no viewing to repeat otherwise.
  if (watched) rows.push({ label: 'Rewatch', icon: 'refresh-outline', onPress: rewatch });

  // Android may flatten a view that only does layout, and the ref would then have nothing to
  // measure; collapsable={false} keeps it. The menu is mounted only while it is open, so a long
  // list does not carry a closed menu for each tile.
  return (
    <View ref={tile} collapsable={false} style={{ width: size }}>
      <Tap
        role="link"
        label={title}
        hint="Hold for quick options"
        onPress={() => router.push(titleRoute(kind, targetId))}
        onLongPress={() => setOpen(true)}
      >
        <Poster path={posterPath} width={size} style={[styles.poster, { borderColor: token('border') }]} />
        <Text size={16} weight="semibold" tone="fg" numberOfLines={2} style={styles.title}>
          {title}
        </Text>
        <Text size={13} tone="quiet" numberOfLines={1} adjustsFontSizeToFit minimumFontScale={0.7}>
          {dotted(year, kindName(kind))}
        </Text>
      </Tap>
      {open && <BarMenu open dividers anchor={tile} groups={[rows]} onClose={() => setOpen(false)} />}
    </View>
  );
}

const styles = StyleSheet.create({
  poster: { borderRadius: 20, borderWidth: 1 },
  title: { marginTop: 6, textAlign: 'left' },
});
