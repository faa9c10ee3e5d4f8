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
import { type Asker, type Command, command } from './command';
import { changePassword, confirmEmail, requestEmail } from './credentials';
import { settingsOf } from './document';
import { detectCity, editProfile, savePlaces, styleBubbles } from './profile';
import { reportIssue, requestDeletion } from './requests';
import { demand, rightsOf } from './rights';
import { setPreferences } from './settings';
import { chooseFavorite, chooseGenres } from './taste';
import { changeUsername } from './username';

/** A command whose one field is a yes or no. */
const switched = (field: string, turn: (asker: Asker, on: boolean) => Promise<unknown>) =>
  command(z.object({ [field]: z.boolean() }), (asker, fields) => turn(asker, fields[field]));

const ofAccount =
  (column: string) =>
  ({ store, viewer }: Asker, value: boolean | string) =>
    store.run(sql`UPDATE user SET ${named(column)} = ${value} WHERE id = ${viewer.id}`);

const ofProfile =
  (name: ProfileSwitch) =>
  ({ store, viewer }: Asker, on: boolean) =>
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
  privacy: switched('isPrivate', async (asker, isPrivate) => {
    const { canMakePublic } = await rightsOf(asker.store, asker.viewer);
    demand(isPrivate || canMakePublic, 'This account cannot be made public.');
    await ofAccount('isPrivate')(asker, isPrivate);
  }),
  shareCardUsername: switched('show', ofAccount('cardUsername')),
  allowRezemb: switched('allow', ofAccount('allowsRezemb')),
  allowFriendRequests: switched('allow', ofProfile('allowFriendRequests')),
  teamReplyProfileTappable: switched('tappable', async (asker, tappable) => {
    demand((await rightsOf(asker.store, asker.viewer)).isTeam, 'This is a setting of the Zemb team.');
    await ofProfile('teamReplyProfileTappable')(asker, tappable);
  }),
  showCircleAdds: switched('show', ofProfile('showCircleAdds')),
  postAlerts: switched('on', ofProfile('postAlerts')),
  locale: command(z.object({ locale: z.enum(['en', 'ar-SA']) }), (asker, { locale }) =>
    asker.store.transaction(async () => {
      await ofAccount('locale')(asker, locale);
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
    return { ok: true, ...(isRecord(answer) && answer) };
  });
}
