import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '@/design/Text';
import { isArcadeGame } from '../catalogue';
import { Dialog, IconButton, useArcadeCopy } from '../ui';
import { TABLE_RULES } from './tableRules';

/** Opens the rules of a table's game; nothing for a game that has none here. */
export function RulesButton({ game }: { game: string }) {
  const { copy, pick } = useArcadeCopy();
  const [open, setOpen] = useState(false);
  const sections = isArcadeGame(game) && TABLE_RULES[game];
  if (!sections) return null;
  const rules = copy('Rules', 'القوانين');
  return (
    <>
      <IconButton icon="help-circle-outline" label={rules} onPress={() => setOpen(true)} />
      {open && (
        <Dialog title={rules} close={() => setOpen(false)}>
          {sections.map(([title, body]) => (
            <View key={title[0]} style={styles.section}>
              <Text size={15} weight="bold" tone="fg">
                {pick(title)}
              </Text>
              <Text size={14} tone="fg2">
                {pick(body)}
              </Text>
            </View>
          ))}
        </Dialog>
      )}
    </>
  );
}

const styles = StyleSheet.create({ section: { gap: 4 } });
