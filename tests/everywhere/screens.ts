/**
 * Builds the addresses of the app's screens in three groups. The helper puts a path before each
 * name of a list split at single spaces: '/arcade' with 'ranking rewards' gives '/arcade/ranking'
 * and '/arcade/rewards'. Two spaces in a row would add an address without a name.
 */
const under = (path: string, names: string) => names.split(' ').map((name) => `${path}/${name}`);

/** The addresses of all screens that need no record of their own. */
export const SCREENS: Record<string, string[]> = {
  people: [
    '/',
    ...under(
      '',
      'composer checkin inbox messages friends profile/me profile/maya_rose profile-card/maya_rose',
    ),
    ...under('', 'support status updates'),
  ],
  pastimes: [
    ...under('', 'discover lists leaderboard wrapped title/show/250 title/movie/102 arcade'),
    ...under('/arcade', 'ranking rewards nearby offline/baloot solo/sudoku'),
  ],
  settings: [
    '/settings',
    ...under('/settings', 'profile account privacy appearance notifications preferences data about stickers'),
    ...under('/settings', 'message-pin report team sticker-ideas announcements roadmap'),
  ],
};
