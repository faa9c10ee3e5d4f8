/*
 * Shows one sticker pack in a card over the screen, with a grid of its stickers and a button that
 * adds the pack. The pack is looked up by id in the shared catalog, and adding it reloads that
 * catalog, which is how the button learns its new state. Pressing a sticker keeps it in local
 * state and lays a second, smaller card over the first; closing that one clears only this state.
 * Without a pack, the card shows loading, failure or absence instead.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useAction } from '@/core/action';
import { mediaUrl } from '@/core/mediaUrls';
import { Cover } from '@/design/controls/Cover';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { useCopy } from '@/design/copy';
import { useMeasures } from '@/design/publication/store';
import { counted } from '@/design/sentence';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { addStickerPack, useStickerCatalog } from '@/media/stickers/stickerCatalog';
import type { Sticker, StickerPack } from '@/media/stickers/stickerTypes';
import { Picture } from '@/platform/pictures/picture';
import { Tap } from '@/platform/touch/tap';
import { CloseButton } from './CloseButton';

/**
 * A hook that returns a lookup from a measure's name to its value, so it is called at the top of a
 * component like other hooks.
 */
const useMeasure = () => useMeasures('composer', 'composerStickerStore');

/**
 * Shared by the stylesheet and the sum that sizes the tiles; a padding or gap changed in only one
 * of them would upset the three columns.
 */
const PADDING = 16;
const GAP = 8;

/**
 * A locked sticker gets its fallback picture even when it has a url, and an unlocked one only when
 * its url is missing or empty.
 */
const pictureOf = ({ locked, url, fallbackUrl }: Sticker) => mediaUrl(locked || !url ? fallbackUrl : url);
/**
 * An Arabic label that is missing or empty gives way to the default label, so a sticker is not
 * left nameless for want of a translation.
 */
const labelOf = ({ label, labelAr }: Sticker, arabic: boolean) => (arabic && labelAr) || label;

/**
 * Returns a fragment, not a box: its three parts become direct children of the header row, beside
 * the close button, and share that row's gap.
 */
function PackHeading({ pack, busy, onAdd }: { pack: StickerPack; busy: boolean; onAdd(): void }) {
  const { token } = useZuiTheme();
  const { ar, copy } = useCopy();
  const count = pack.stickers.length;
  // Only a pack that is neither locked nor added can be taken. The button's words test locked
  // first, so a pack that is both reads as locked.
  const addable = !pack.locked && !pack.added;
  // The cover falls back to the first sticker's fallback picture, and the optional index keeps an
  // empty pack from throwing. In English only a count of 1 takes the singular, so an empty pack
  // reads "0 stickers"; Arabic gets separate forms for one and for two.
  return (
    <>
      <Picture
        uri={mediaUrl(pack.coverUrl ?? pack.stickers[0]?.fallbackUrl)}
        fit="contain"
        style={[styles.cover, pack.locked && { opacity: 0.6 }]}
      />
      <View style={styles.titles}>
        <Text role="heading" numberOfLines={2} size={17} weight="bold" tone="fg" style={styles.left}>
          {ar ? pack.nameAr : pack.name}
        </Text>
        <Text size={13} tone="quiet" style={styles.left}>
          {copy(
            count === 1 ? '{count} sticker' : '{count} stickers',
            counted(count, 'ستيكر واحد', 'ستيكرين', '{count} ستيكرز', '{count} ستيكر'),
            { count },
          )}
        </Text>
      </View>
      <Tap
        role="button"
        disabled={!addable || busy}
        busy={busy}
        onPress={onAdd}
        style={[styles.add, { backgroundColor: token(addable ? 'accent' : 'bg3'), opacity: busy ? 0.45 : 1 }]}
      >
        <Text size={14} weight="semibold" tone={addable ? 'on-accent' : 'fg3'}>
          {pack.locked ? copy('Locked', 'مقفلة') : pack.added ? copy('Added', 'مضافة') : copy('Add', 'إضافة')}
        </Text>
      </Tap>
    </>
  );
}

function Preview({ sticker, onClose }: { sticker: Sticker; onClose(): void }) {
  const measure = useMeasure();
  const { token } = useZuiTheme();
  const { ar, copy } = useCopy();
  // These sizes come from a hook and the colour from the theme, so they are built on each render
  // and cannot live in the stylesheet.
  const card = {
    width: measure('frameWidth2'),
    gap: measure('spacing4'),
    padding: measure('padding7'),
    borderRadius: measure('cornerRadius4'),
    backgroundColor: token('bg2'),
  };
  return (
    <Cover
      form="card"
      label={labelOf(sticker, ar)}
      beside
      dim={measure('opacity')}
      onClose={onClose}
      style={[styles.centred, card]}
    >
      <Picture
        uri={pictureOf(sticker)}
        fit="contain"
        style={{ width: measure('frameWidth'), height: measure('frameHeight') }}
      />
      <Text size={14} weight="semibold" tone="fg">
        {labelOf(sticker, ar)}
      </Text>
      <Tap
        role="button"
        onPress={onClose}
        margin={8}
        style={[styles.centred, { minHeight: measure('frameMinHeight2') }]}
      >
        <Text size={15} weight="semibold" tone="accent">
          {copy('Close', 'إغلاق')}
        </Text>
      </Tap>
    </Cover>
  );
}

/** The pack that a sticker comes from, with a way to take it. */
export function StickerPackModal({ packId, onClose }: { packId: string; onClose(): void }) {
  const measure = useMeasure();
  const { token } = useZuiTheme();
  const { ar, copy } = useCopy();
  const window = useWindowDimensions();
  const catalog = useStickerCatalog();
  const { busy, error, run } = useAction();
  // Undefined means no preview. The sticker itself is kept, not its id, so an open preview stays
  // as it was when the catalog reloads.
  const [previewed, setPreviewed] = useState<Sticker>();
  // Looked up again on each render, so a reloaded catalog shows up at once. Undefined while there
  // is no data, and also when the catalog has no such id.
  const pack = catalog.data?.packs.find(({ id }) => id === packId);

  const width = Math.min(window.width * 0.85, 420);
  // The width of one of three tiles. In a window 400 wide the panel is 340, and 340 - 32 - 16 =
  // 292 over 3 gives 97. Rounding down matters: three tiles and two gaps take 307 of the 308
  // inside, while rounding up could push the third onto the next line.
  const side = Math.floor((width - 2 * PADDING - 2 * GAP) / 3);
  // The reload is chained to the add because the button reads `added` from the catalog. An add
  // that fails skips the reload, and the message given here is the fallback for the error line.
  const add = () =>
    run(() => addStickerPack(packId).then(catalog.reload), {
      fallback: copy('Could not add pack.', 'ما قدرنا نضيف الباقة.'),
    });

  // Loading is shown only without a pack, so the reload after an add leaves the grid in place. The
  // "not available" notice also requires data, which keeps a failed load from passing for a
  // missing pack. The height is 72% of the window up to 560: 504 in a window of 700, 560 in one of
  // 800.
  return (
    <Cover
      form="card"
      label={pack && (ar ? pack.nameAr : pack.name)}
      beside
      dim={measure('opacity2')}
      onClose={onClose}
      style={[
        styles.panel,
        { width, height: Math.min(window.height * 0.72, 560), backgroundColor: token('bg2') },
      ]}
    >
      <View style={styles.header}>
        {pack && <PackHeading pack={pack} busy={busy} onAdd={add} />}
        <CloseButton label={copy('Close', 'إغلاق')} onPress={onClose} />
      </View>
      {!!error && (
        <Text accessibilityLiveRegion="polite" size={13} tone="fg" style={styles.error}>
          {error}
        </Text>
      )}
      {!!catalog.error && <Notice message={catalog.error} retry={catalog.reload} />}
      {!pack && catalog.loading && <Loading kind="pack" />}
      {!pack && !catalog.loading && catalog.data && (
        <Notice message={copy("This sticker pack isn't available.", 'باقة الستيكرز هذي مو متاحة.')} />
      )}
      <ScrollView contentContainerStyle={styles.grid}>
        {pack?.stickers.map((sticker) => (
          <Tap
            key={sticker.id}
            role="button"
            label={labelOf(sticker, ar)}
            onPress={() => setPreviewed(sticker)}
            style={[
              styles.tile,
              {
                backgroundColor: token('bg3'),
                borderColor: token('border'),
                opacity: sticker.locked ? 0.55 : 1,
              },
            ]}
          >
            <Picture
              uri={pictureOf(sticker)}
              fit="contain"
              style={{ width: side - 2 * GAP, height: side - 2 * GAP }}
            />
          </Tap>
        ))}
      </ScrollView>
      {previewed && <Preview sticker={previewed} onClose={() => setPreviewed(undefined)} />}
    </Cover>
  );
}

/**
 * A tile's padding of 7 and border of 1 add up to GAP on each side, which is why its picture is
 * two gaps narrower than the tile: 81 in a tile of 97. The header aligns to the end so that the
 * close button keeps its place while there is no pack heading.
 */
const styles = StyleSheet.create({
  centred: { alignItems: 'center', justifyContent: 'center' },
  panel: { borderRadius: 24, padding: PADDING, gap: 12, overflow: 'hidden' },
  header: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end', gap: 8 },
  cover: { width: 56, height: 56 },
  titles: { flex: 1 },
  left: { textAlign: 'left' },
  add: { height: 32, paddingHorizontal: 14, borderRadius: 16, justifyContent: 'center' },
  error: { textAlign: 'center' },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: GAP },
  tile: { padding: GAP - 1, borderWidth: 1, borderRadius: 16 },
});
