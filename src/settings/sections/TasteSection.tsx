/*
 * Shows one card of genre buttons for films and one for TV, with the photo download beneath. A
 * press hands the form the whole new list as JSON text, and the next render reads that edit ahead
 * of the stored ids.
 */
import { toggled } from '@/core/toggled';
import { Action } from '@/design/controls/Action';
import { Wrapped } from '../form/Choices';
import { chosenIn } from '../form/edits';
import { SettingsCard } from '../form/rows';
import type { SectionProps } from '../form/useSettingsForm';
import { PhotoExport } from './DataSection';

/**
 * Kept literal by as const, so the compiler can check each name as a key of genres and extras.
 */
const KINDS = [
  ['movie', 'Movie genres', 'preferredMovieGenreIds'],
  ['tv', 'TV genres', 'preferredTvGenreIds'],
] as const;

export function TasteSection({ form, settings }: SectionProps) {
  return (
    <>
      {KINDS.map(([kind, title, stored]) => {
        // An emptied list is not nullish, so unchoosing the last genre does not bring the stored
        // ones back. With 3 and 7 chosen, pressing 7 leaves [3].
        const chosen = chosenIn<number>(form.edits, kind) ?? settings.extras[stored] ?? [];
        return (
          <SettingsCard key={kind} title={title}>
            <Wrapped>
              {settings.genres[kind].map(({ id, name }) => (
                <Action
                  key={id}
                  label={name}
                  quiet={!chosen.includes(id)}
                  selected={chosen.includes(id)}
                  onPress={() => form.edit(kind, JSON.stringify(toggled(chosen, id)))}
                />
              ))}
            </Wrapped>
          </SettingsCard>
        );
      })}
      <PhotoExport form={form} />
    </>
  );
}
