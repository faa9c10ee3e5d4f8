/*
 * Serves the account's settings at one address: a GET answers with the document from settingsOf, a
 * POST carries one command. The POST body is read twice, first for its action and then by the
 * chosen command for its own fields. COMMANDS is both the table of handlers and the source of the
 * accepted action names. What a command returns is merged into the answer.
 */
import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { isRecord } from '@/core/isRecord';
import { SETTINGS_PATH, type SettingsCommand } from '@/settings/accountSettings';
import type { House } from '../base/house';
import { attemptOf } from '../base/once';
import { read } from '../base/refusal';
import { named, sql } from '../base/sql';
import { sessionTokenOf } from '../base/viewer';
import { changePhoto } from '../profiles/photos';
import { changeProfile, type ProfileSwitch } from '../profiles/settings';
import { keepSharing } from '../timeline/posts';
import { type Asker, type Command, command } from './command';
import { changePassword, confirmEmail, requestEmail } from './credentials';
import { settingsOf } from './document';
import { detectCity, editProfile, savePlaces, styleBubbles } from './profile';
import { reportIssue, requestDeletion } from './requests';
import { demand, rightsOf } from './rights';
import { setPreferences } from './settings';
import { chooseFavorite, chooseGenres } from './taste';
import { changeUsername } from './username';

/**
 * The column becomes part of the statement as a name, not a bound value, so it has to come from
 * the code and not from a request. The callers here pass literals.
 */
const setOfAccount = ({ store, viewer }: Asker, column: string, value: boolean | string) =>
  store.run(sql`UPDATE user SET ${named(column)} = ${value} WHERE id = ${viewer.id}`);

const setOfProfile = ({ store, viewer }: Asker, name: ProfileSwitch, on: boolean) =>
  changeProfile(store, viewer.id, { [name]: on });

const photo: Command = ({ house, viewer }, body) => changePhoto(house, viewer, body);

const COMMANDS: Record<SettingsCommand['action'], Command> = {
  profile: editProfile,
  presets: savePlaces,
  bubbleStyle: styleBubbles,
  genres: chooseGenres,
  favorite: chooseFavorite,
  avatar: photo,
  cover: photo,
  detectCity,
  privacy: command<'privacy'>()(z.object({ isPrivate: z.boolean() }), async (asker, { isPrivate }) => {
    // Going private needs no right. A refusal needs both isPrivate false and canMakePublic false,
    // and it comes before anything is written.
    const { canMakePublic } = await rightsOf(asker.store, asker.viewer);
    demand(isPrivate || canMakePublic, 'This account cannot be made public.');
    await setOfAccount(asker, 'isPrivate', isPrivate);
  }),
  shareCardUsername: command<'shareCardUsername'>()(z.object({ show: z.boolean() }), (asker, { show }) =>
    setOfAccount(asker, 'cardUsername', show),
  ),
  allowRezemb: command<'allowRezemb'>()(z.object({ allow: z.boolean() }), (asker, { allow }) =>
    asker.store.transaction(async () => {
      // Runs while the row still holds the old allowsRezemb; the transaction lets both statements
      // count or neither.
      await asker.store.run(keepSharing(asker.viewer.id));
      await setOfAccount(asker, 'allowsRezemb', allow);
    }),
  ),
  allowFriendRequests: command<'allowFriendRequests'>()(
    z.object({ allow: z.boolean() }),
    (asker, { allow }) => setOfProfile(asker, 'allowFriendRequests', allow),
  ),
  teamReplyProfileTappable: command<'teamReplyProfileTappable'>()(
    z.object({ tappable: z.boolean() }),
    async (asker, { tappable }) => {
      // The right is looked up when the command arrives, so a member who has left the team is
      // refused.
      demand((await rightsOf(asker.store, asker.viewer)).isTeam, 'This is a setting of the Zemb team.');
      await setOfProfile(asker, 'teamReplyProfileTappable', tappable);
    },
  ),
  showCircleAdds: command<'showCircleAdds'>()(z.object({ show: z.boolean() }), (asker, { show }) =>
    setOfProfile(asker, 'showCircleAdds', show),
  ),
  postAlerts: command<'postAlerts'>()(z.object({ on: z.boolean() }), (asker, { on }) =>
    setOfProfile(asker, 'postAlerts', on),
  ),
  locale: command<'locale'>()(z.object({ locale: z.enum(['en', 'ar-SA']) }), (asker, { locale }) =>
    asker.store.transaction(async () => {
      // The language is kept with the user and again among the preferences; one transaction keeps
      // the two alike.
      await setOfAccount(asker, 'locale', locale);
      await setPreferences(asker.store, asker.viewer.id, { locale });
    }),
  ),
  username: changeUsername,
  emailRequest: requestEmail,
  emailConfirm: confirmEmail,
  password: changePassword,
  deleteAccount: requestDeletion,
  issue: reportIssue,
};

/**
 * An action outside the table is refused here, before COMMANDS is indexed with it.
 */
const asked = z.object({ action: z.enum(Object.keys(COMMANDS) as SettingsCommand['action'][]) });

export function commandRoutes(app: FastifyInstance, house: House) {
  const { store } = house;

  app.get(SETTINGS_PATH, (request) => settingsOf(store, request.viewer));

  app.post(SETTINGS_PATH, async (request) => {
    const { viewer, body } = request;
    const sessionToken = sessionTokenOf(house, request);
    const { action } = read(asked, body);
    const attempt = attemptOf(request, action, body);
    const answer = await COMMANDS[action]({ house, store, viewer, sessionToken, attempt }, body);
    // A command that returns nothing leaves { ok: true }, since spreading false adds no field. One
    // that returns { codeSentTo } gives { ok: true, codeSentTo }.
    return { ok: true, ...(isRecord(answer) && answer) };
  });
}
