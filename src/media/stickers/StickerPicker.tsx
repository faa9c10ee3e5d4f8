/*
 * Lets a person choose a sticker from the recent ones or from a pack, and on request add packs or
 * search GIFs. The catalogue supplies the tabs, the chosen tab supplies the grid, and stickers and
 * GIFs leave through the same `onSelect`. Failures of the catalogue, of adding a pack and of the
 * GIF search meet in one notice with one retry.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useAction } from '@/core/action';
import { mediaUrl } from '@/core/mediaUrls';
import { Action } from '@/design/controls/Action';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { useMessageInSight } from '@/design/forms/useMessageInSight';
import { Text } from '@/design/Text';
import { Picture } from '@/platform/pictures/picture';
import { TapSubject } from '@/platform/touch/secondTap';
import { PillRow } from '../PillRow';
import { type FailedSearch, GifSearch } from './GifSearch';
import { PictureGrid } from './PictureGrid';
import { addStickerPack, useStickerCatalog } from './stickerCatalog';
import type { Sticker, StickerPack } from './stickerTypes';

/** No pack has an empty id. */
const RECENT = '';

/**
 * The fallback serves only where `url` is missing. A locked sticker may have neither address.
 */
const pictureOf = ({ url, fallbackUrl }: Sticker) => mediaUrl(url ?? fallbackUrl);

/**
 * Offers a pack with its first four stickers as a sample. A locked pack is still shown, but its
 * button says why it can't be added.
 */
function StoreBlock({ pack, onAdd }: { pack: StickerPack; onAdd(): void }) {
  return (
    <View style={styles.block}>
      <Text translate size={17} weight="bold" tone="fg">
        {pack.name}
      </Text>
      <View style={styles.row}>
        {pack.stickers.slice(0, 4).map((sticker) => (
          <Picture key={sticker.id} uri={pictureOf(sticker)} fit="contain" style={styles.sample} />
        ))}
      </View>
      <Action
        quiet
        label={pack.locked ? 'Not available on your account' : 'Add to my stickers'}
        disabled={pack.locked}
        onPress={onAdd}
      />
    </View>
  );
}

export interface StickerPickerProps {
  onSelect(sticker: Sticker): void;
  allowGif?: boolean;
  /** Also shows the packs that the account has not added yet. */
  store?: boolean;
}

export function StickerPicker({ onSelect, allowGif = false, store = false }: StickerPickerProps) {
  const catalog = useStickerCatalog();
  const { error, run, setError } = useAction();
  const [failedSearch, setFailedSearch] = useState<FailedSearch | null>(null);
  // Undefined until a tab is tapped, which lets the first tab be chosen from whatever the
  // catalogue brings.
  const [tapped, setTapped] = useState<string>();
  const { packs = [], recent = [] } = catalog.data ?? {};

  // Recent stickers come first and get a tab only if there are any. In the store, packs that are
  // not added have a tab too, so their stickers can be looked through before adding.
  const tabs = [
    ...(recent.length > 0 ? [{ id: RECENT, name: 'Recent', stickers: recent }] : []),
    ...packs.filter((pack) => store || pack.added),
  ];
  const shown = tapped ?? tabs[0]?.id;
  // A tapped tab that is gone after a reload leaves the grid empty instead of failing.
  const stickers = tabs.find(({ id }) => id === shown)?.stickers ?? [];
  // One message at a time: the catalogue's comes before that of adding a pack, and the search's
  // comes last.
  const message = catalog.error ?? error ?? failedSearch?.message;
  const picker = useMessageInSight(message, 'start');
  // The search stands directly in the scrolled content, so its `top` is a scroll position.
  // Stopping 2 short of it, at 298 for a top of 300, keeps the focus ring in view.
  const showHits = (top: number) => picker.current?.scrollTo({ y: top - 2 });

  // The reload follows only a successful request; it brings the pack back as added, which takes
  // its block out of the store.
  const add = ({ id }: StickerPack) => run(() => addStickerPack(id).then(catalog.reload), { deed: id });
  // Clears or repeats all three sources of the message, since the notice doesn't tell which one
  // failed. The repeated search takes back its own failure as it begins.
  const retry = () => {
    setError(null);
    failedSearch?.again();
    return catalog.reload();
  };

  return (
    <ScrollView
      ref={picker}
      nestedScrollEnabled
      keyboardShouldPersistTaps="handled"
      style={styles.picker}
      contentContainerStyle={styles.sections}
    >
      {message ? <Notice message={message} retry={retry} /> : !catalog.data && <Loading kind="grid" />}
      <PillRow
        pills={tabs.map(({ id, name }) => ({
          label: name,
          selected: id === shown,
          onPress: () => setTapped(id),
        }))}
      />
      {store &&
        packs
          .filter((pack) => !pack.added)
          .map((pack) => <StoreBlock key={pack.id} pack={pack} onAdd={() => add(pack)} />)}
      {/* What was posted since the last look comes to the front as the answer arrives, and in a chat a tap sends at once. */}
      <TapSubject value={recent.map(({ id }) => id).join()}>
        <PictureGrid
          size={80}
          pictures={stickers.map((sticker) => ({
            id: sticker.id,
            uri: pictureOf(sticker),
            label: sticker.label,
            locked: sticker.locked,
            onPress: () => onSelect(sticker),
          }))}
        />
      </TapSubject>
      {allowGif && <GifSearch onSelect={onSelect} onFailure={setFailedSearch} onHits={showHits} />}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  picker: { maxHeight: 460 },
  // The focus ring of the search field lies outside it.
  sections: { gap: 12, padding: 2 },
  block: { gap: 8 },
  row: { flexDirection: 'row', gap: 8 },
  sample: { width: 64, height: 64 },
});
