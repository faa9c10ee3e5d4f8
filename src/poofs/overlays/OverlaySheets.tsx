/*
 * The sheets from which stickers, stamps and a place are put on the photo. Each choice becomes a
 * function on the held overlays and goes through the caller's change function, so the sheets keep
 * no copy of the overlays. A sticker or a stamp closes its sheet at once, while a place can be
 * changed until the sheet is closed.
 */
import { useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { type DateParts, dateLocale, formatDate } from '@/core/time/dates';
import { Action } from '@/design/controls/Action';
import { ZuiSheet } from '@/design/controls/Sheet';
import { useCopy } from '@/design/copy';
import { CheckinPlace, type CheckinPlaceHandle } from '@/media/places/CheckinPlace';
import { StickerPicker } from '@/media/stickers/StickerPicker';
import { type ChangeOverlays, NEW_TEXT, type PoofPlace, withPlace, withSticker, withText } from './overlays';

interface SheetProps {
  change: ChangeOverlays;
  onClose(): void;
}

/**
 * A stamp is an ordinary text with another size and look. The look is an index into the list of
 * looks, so a new order there changes the stamps.
 */
const STAMP = { ...NEW_TEXT, size: 32, look: 4 };
const TIME = { hour: 'numeric', minute: '2-digit' } as const;
const DATE = { month: 'short', day: 'numeric', year: 'numeric' } as const;

export function StickersSheet({ change, onClose }: SheetProps) {
  const { copy, ar } = useCopy();
  // Every choice in this sheet passes through here, which is why each adds one thing and then
  // closes.
  const add: ChangeOverlays = (adding) => {
    change(adding);
    onClose();
  };
  // The time is written out at the tap and stays as it is; the text does not run on like a clock.
  const stamp = (format: DateParts) =>
    add((held) => withText(held, { ...STAMP, text: formatDate(Date.now(), dateLocale(ar), format) }));
  return (
    <ZuiSheet visible title={copy('Stickers', 'الملصقات')} onDismiss={onClose}>
      <View style={styles.stamps}>
        <Action quiet label={copy('Time', 'الوقت')} onPress={() => stamp(TIME)} />
        <Action quiet label={copy('Date', 'التاريخ')} onPress={() => stamp(DATE)} />
      </View>
      <StickerPicker onSelect={(sticker) => add((held) => withSticker(held, sticker))} />
    </ZuiSheet>
  );
}

interface LocationSheetProps extends SheetProps {
  place: PoofPlace;
  onError(message: string): void;
}

export function LocationSheet({ place, change, onError, onClose }: LocationSheetProps) {
  const { copy } = useCopy();
  const picker = useRef<CheckinPlaceHandle>(null);

  function finish() {
    // Has to come before closing, while the picker is still mounted and its handle can be called.
    // Dismissing the sheet goes straight to onClose.
    picker.current?.takeTyped();
    onClose();
  }

  return (
    <ZuiSheet visible title={copy('Location', 'الموقع')} onDismiss={onClose}>
      <ScrollView
        style={styles.places}
        contentContainerStyle={styles.column}
        keyboardShouldPersistTaps="handled"
      >
        <CheckinPlace
          ref={picker}
          place={place.name}
          preset={place.preset}
          coordinates={place.coordinates}
          onChange={(name, preset, coordinates) =>
            change((held) => withPlace(held, { name, preset, coordinates }))
          }
          onError={onError}
        />
        <Action label={copy('Done', 'تم')} onPress={finish} />
      </ScrollView>
    </ZuiSheet>
  );
}

const styles = StyleSheet.create({
  stamps: { flexDirection: 'row', gap: 8, marginBottom: 6 },
  places: { maxHeight: 360 },
  column: { gap: 10, paddingBottom: 12 },
});
