import { useState } from 'react';
import { isArcadeGame } from '../catalogue';
import { IconButton, useArcadeCopy } from '../ui';
import { RulesDialog } from './RulesDialog';
import { TABLE_RULES } from './tableRules';

/** Opens the rules of a table's game; nothing for a game that has none here. */
export function RulesButton({ game }: { game: string }) {
  const { copy } = useArcadeCopy();
  const [open, setOpen] = useState(false);
  const sections = isArcadeGame(game) && TABLE_RULES[game];
  if (!sections) return null;
  const rules = copy('Rules', 'القوانين');
  return (
    <>
      <IconButton icon="help-circle-outline" label={rules} onPress={() => setOpen(true)} />
      {open && <RulesDialog title={rules} sections={sections} close={() => setOpen(false)} />}
    </>
  );
}
