/*
 * A toggle that opens a menu of post kinds and hands the chosen one to its caller. Whether the
 * menu is open is the only state kept here; which kinds there are, and what a choice does, is up
 * to the caller.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon } from '@/design/controls/Icon';
import { Revealed } from '@/design/controls/Revealed';
import { well } from '@/design/controls/well';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import type { ComposerKind } from '../draft/postDraft';
import { KIND_LABELS } from './kindTexts';

/**
 * `kinds` is drawn in the order given, and each kind serves as a React key, so none may occur
 * twice.
 */
export interface ThreadKindMenuProps {
  kinds: readonly ComposerKind[];
  onPick(kind: ComposerKind): void;
}

export function ThreadKindMenu({ kinds, onPick }: ThreadKindMenuProps) {
  const theme = useZuiTheme();
  const { copy, pick } = useCopy();
  const [open, setOpen] = useState(false);
  // Closes the menu along with the choice, so adding another part takes a new tap on the toggle.
  const choose = (kind: ComposerKind) => {
    setOpen(false);
    onPick(kind);
  };
  // An empty `kinds` still leaves the toggle in place, with no items under it when opened.
  return (
    <>
      <Tap role="button" expanded={open} onPress={() => setOpen(!open)} style={styles.toggle}>
        <Icon name="add-circle-outline" size={20} color={theme.token('accent-ink')} />
        <Text size={14} weight="semibold" tone="accent">
          {copy('Add post to thread', 'أضف ثوت للسلسلة')}
        </Text>
      </Tap>
      {open && (
        <Revealed>
          <View role="menu" style={styles.kinds}>
            {kinds.map((kind) => (
              <Tap
                key={kind}
                role="menuitem"
                onPress={() => choose(kind)}
                style={[styles.kind, well(theme)]}
                pressedStyle={styles.pressed}
              >
                <View style={[styles.mark, { borderColor: theme.token('accent-ink') }]} />
                <Text size={14} weight="semibold" tone="fg">
                  {pick(KIND_LABELS[kind])}
                </Text>
              </Tap>
            ))}
          </View>
        </Revealed>
      )}
    </>
  );
}

/**
 * `alignSelf` keeps the toggle as wide as its content instead of the whole column. The mark's
 * radius of 5 is over half of its 9 points, which makes it a ring.
 */
const styles = StyleSheet.create({
  toggle: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start', gap: 10, minHeight: 36 },
  kinds: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  kind: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    minHeight: 40,
    paddingHorizontal: 14,
    borderRadius: 20,
  },
  pressed: { opacity: 0.7 },
  mark: { width: 9, height: 9, borderRadius: 5, borderWidth: 2 },
});
