/*
 * Keeps a player's own notes on everybody in the town, in a dialog opened from a button on the
 * board. `page` steers it: nothing, the overview of all seats, or the page of one. What is written
 * goes through `useTownNotes` under the table's id and never through `play`, so no move comes of
 * it.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { Field } from '@/design/controls/Field';
import type { Pair } from '@/design/sentence';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import type { Seat } from '../../seats';
import { type ArcadeRoom, seatName } from '../../table/room';
import { Dialog, Slanted, useArcadeCopy } from '../../ui';
import { ROLE_IDS, WATER_TOWER_ROLES, waterTowerTeam } from '../waterTowerRoles';
import { Chip, Chips } from './Chips';
import { TimeOfDay } from './cards';
import { BAD, GOOD } from './town';
import { type TownNote, useTownNotes } from './useTownNotes';

/**
 * In the order of the chips, each label in English and then Arabic. A lean added to the type has
 * to be added here by hand, as a list need not be complete to compile.
 */
const TOWN_LEANS: [lean: TownNote['lean'], label: Pair][] = [
  ['good', ['Good', 'خيّر']],
  ['unknown', ['Unknown', 'ما أدري']],
  ['evil', ['Evil', 'شرير']],
];

/** A player's private notebook: a page for everybody in the town. */
export function TownNotes({ table, seats }: { table: ArcadeRoom; seats: Seat[] }) {
  const { copy, line, pick } = useArcadeCopy();
  const { token } = useZuiTheme();
  const { noteOn, write } = useTownNotes(table.id);
  // Null is shut. Compare with null and not by truthiness, because seat 0 is a page like the
  // others.
  const [page, setPage] = useState<Seat | 'overview' | null>(null);
  const title = copy('My notes', 'ملاحظاتي');
  // Serves leans and the teams of roles alike. Whatever is neither good nor evil gets the plain
  // border.
  const colorOf = (lean: TownNote['lean']) =>
    lean === 'good' ? GOOD : lean === 'evil' ? BAD : token('border');

  const overview = () => (
    <Chips>
      {seats.map((seat) => {
        const { lean, role } = noteOn(seat);
        // The shorter pattern keeps a stray dot off the label while no role is guessed.
        const label = line(role ? '{name} · {role}' : '{name}', {
          name: seatName(table, seat),
          role: role ? WATER_TOWER_ROLES[role]?.name : '',
        });
        // The edge shows the lean the player chose, not the team of the guessed role, so the two
        // may differ.
        return <Chip key={seat} label={label} edge={colorOf(lean)} onPress={() => setPage(seat)} />;
      })}
    </Chips>
  );

  // Called as a function and not used as a component. Defined anew in each render, a component
  // would be mounted afresh after every letter, and the field would lose its focus. Each `write`
  // names just the one thing that changed. A second tap on the guessed role writes undefined and
  // so takes the guess back.
  function pageOf(seat: Seat) {
    const note = noteOn(seat);
    return (
      <>
        <Chips>
          {TOWN_LEANS.map(([lean, label]) => (
            <Chip
              key={lean}
              label={pick(label)}
              edge={colorOf(lean)}
              selected={lean === note.lean}
              onPress={() => write(seat, { lean })}
            />
          ))}
        </Chips>
        <Chips>
          {ROLE_IDS.map((role) => (
            <Chip
              key={role}
              label={WATER_TOWER_ROLES[role].name}
              edge={colorOf(waterTowerTeam(role))}
              selected={role === note.role}
              onPress={() => write(seat, { role: role === note.role ? undefined : role })}
            />
          ))}
        </Chips>
        <Field
          multiline
          value={note.text}
          onChangeText={(text) => write(seat, { text })}
          aria-label={copy('Notes on this villager', 'ملاحظات على هذا اللاعب')}
          placeholder={copy('Notes on this villager…', 'ملاحظاتك عليه…')}
          style={styles.input}
        />
      </>
    );
  }

  // `close` goes back one step, from a player's page to the overview and from there to nothing,
  // while `leave` shuts it from either. The time of day is shown only while the match is being
  // played.
  return (
    <>
      <Slanted quiet icon="pencil-outline" label={title} onPress={() => setPage('overview')} />
      {page !== null && (
        <Dialog
          title={page === 'overview' ? title : seatName(table, page)}
          close={() => setPage(page === 'overview' ? null : 'overview')}
          leave={() => setPage(null)}
          footer={table.status === 'playing' && <TimeOfDay table={table} />}
        >
          <Text size={12} weight="semibold" tone="quiet">
            {copy('Private. Only on this phone.', 'خاصة. على جوالك بس.')}
          </Text>
          {page === 'overview' ? overview() : pageOf(page)}
        </Dialog>
      )}
    </>
  );
}

/**
 * A least height, not a fixed one. Nor does the field set a `maxLength`, unlike the Storyteller's
 * override with its 500.
 */
const styles = StyleSheet.create({
  input: { minHeight: 96, textAlignVertical: 'top' },
});
