/*
 * Loads the seasons of one show and offers them as a row of pills, with a first pill for all of
 * them.
 */
import { useRemote } from '@/core/data/remote';
import { Notice } from '@/design/controls/Notice';
import { PillRow } from '@/media/PillRow';

interface ShowSeasons {
  title: { seasons?: { number: number; name: string }[] };
}

export interface SeasonPickerProps {
  id: string | number;
  /** Null for all seasons. */
  selected: number | null;
  onSelect(season: number | null): void;
}

export function SeasonPicker({ id, selected, onSelect }: SeasonPickerProps) {
  // The id may be a string, so it is encoded to stay one segment of the path.
  const { data, error, reload } = useRemote<ShowSeasons>(`/api/mobile/titles/show/${encodeURIComponent(id)}`);
  if (error) return <Notice message={error} retry={reload} />;
  const seasons = data?.title.seasons;
  // Covers both loading and a show without seasons.
  if (!seasons?.length) return null;
  return (
    <PillRow
      pills={[{ number: null, name: 'All seasons' }, ...seasons].map(({ number, name }) => ({
        label: name,
        selected: number === selected,
        onPress: () => onSelect(number),
      }))}
    />
  );
}
