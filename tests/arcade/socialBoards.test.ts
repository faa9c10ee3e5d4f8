/*
 * Plays Mafia and Water Tower at online tables, with a page for each player whose screen matters
 * and server calls for the rest. Tables are moved on by playOn, which sets part of the state or
 * runs to a phase, and are read back through record. Much of what is checked is secrecy: what a
 * shut card, a chat or a button would tell a neighbour. Seats follow the order of the player
 * names, and the role lists are laid out to match.
 */
import type { MafiaRole, MafiaState } from '@/android/arcade/social/mafia';
import type { WaterTowerState } from '@/android/arcade/social/waterTowerState';
import { HOUR } from '../../server/base/clock';
import { button, tapUnread, turnTo } from '../app';
import { expect, type OnlineTable, type Page, test } from './table';

/**
 * The index is the seat: targetSeat 3 is Omar and 4 is Lina. Changing the order would change who
 * holds which role and whom the server calls aim at.
 */
const TOWN = ['noura', 'sami', 'maya', 'omar', 'lina'];

/**
 * A player's button may add its state after a comma, as in 'Sami, Phantom · dead'. The anchors
 * keep out action buttons such as 'Eliminate Omar'. The name goes into the pattern as it is, so an
 * alternation of names works too.
 */
const player = (page: Page, name: string) => button(page, new RegExp(`^${name}(, .*)?$`));
const phase = (page: Page, name: string) =>
  expect(page.getByRole('heading', { name, exact: true })).toBeVisible();

/**
 * Presses a player's own card; a table may also show 'Everybody opens their card now', which is a
 * separate button that the tests press by its full name.
 */
const openCard = (page: Page) => button(page, /^Tap to see your role/).click();

/**
 * Picking only marks the player; the second button, whose name is made of the verb and the player,
 * sends the choice.
 */
async function choose(page: Page, name: string, verb: string) {
  await player(page, name).click();
  await button(page, `${verb} ${name}`).click();
}

test('Mafia through a night and a day, until the town has won', async ({ onlineTable, server }) => {
  // By seat: Noura is Mafia, Sami the detective, Maya the doctor, Omar and Lina citizens.
  const roles: MafiaRole[] = ['mafia', 'detective', 'doctor', 'citizen', 'citizen'];
  const players: MafiaState['players'] = roles.map((role, seatIndex) => ({ seatIndex, role, alive: true }));
  const table = await onlineTable({
    game: 'mafia',
    players: TOWN,
    state: { players },
  });
  async function others(usernames: string[], move: object) {
    for (const name of usernames) {
      // By night a player knows no later version of the table than this.
      const { movesFrom: version } = await table.record();
      await server.callAs(name, `arcade/rooms/${table.id}/action`, { ...move, version });
    }
  }
  // Maya and Lina get no page; their moves go through others().
  const [mafia, detective, victim] = await Promise.all(
    ['noura', 'sami', 'omar'].map((name) => table.open(name)),
  );

  await phase(mafia, 'Night 1');
  // With the role card shut, a neighbour's glance finds all alike, as on the phone of a citizen.
  for (const page of [mafia, detective, victim]) {
    await expect(button(page, 'Everybody opens their card now')).toBeVisible();
    await expect(button(page, 'Choose a player')).toHaveCount(0);
  }
  // One colour for each of the five players on a page, so two pages give ten values, and a set of
  // size 1 means that they are all the same.
  const edgesOn = (page: Page) =>
    player(page, '(Noura|Sami|Maya|Omar|Lina)').evaluateAll((cells) =>
      cells.map((cell) => getComputedStyle(cell).borderColor),
    );
  const edges = [...(await edgesOn(mafia)), ...(await edgesOn(victim))];
  expect([edges.length, new Set(edges).size]).toEqual([10, 1]);
  // Small on purpose: the checks below that something is in the viewport would prove little on a
  // tall page.
  await detective.setViewportSize({ width: 360, height: 480 });
  for (const page of [mafia, detective]) await openCard(page);
  await button(victim, 'Everybody opens their card now').click();
  // Nor does an open card tell from afar: nobody has other frames or colours, and a citizen's fingers have as much to do.
  expect(await edgesOn(mafia)).toEqual(await edgesOn(victim));
  const inkOf = (page: Page, role: string) =>
    page
      .getByText(role, { exact: true })
      .last()
      .evaluate((name) => getComputedStyle(name).color);
  expect(await inkOf(mafia, 'Mafia')).toBe(await inkOf(victim, 'Citizen'));
  // Before a pick the Mafia and a citizen have the same disabled button. The citizen can then pick
  // and press as well, though only to pretend.
  for (const page of [mafia, victim]) await expect(button(page, 'Choose a player')).toBeDisabled();
  await player(victim, 'Maya').click();
  await button(victim, 'Pretend to choose').click();
  await expect(player(victim, 'Maya')).toHaveAttribute('aria-pressed', 'true');
  // Picking oneself leaves the button disabled, so the real choice of Omar has to follow.
  await player(mafia, 'Noura').click();
  await expect(button(mafia, 'Choose another player')).toBeDisabled();
  await choose(mafia, 'Omar', 'Eliminate');
  await expect(mafia.getByText('Locked on Omar')).toBeVisible();
  await choose(detective, 'Noura', 'Investigate');
  // At once, while all cards lie open: by day nobody has a reason to open theirs.
  await expect(detective.getByText('Night 1: Noura is Mafia').last()).toBeInViewport();
  // Seat 2 is Maya herself, so Omar is left unprotected and is out by morning.
  await others(['maya'], { action: 'night_save', targetSeat: 2 });
  for (const name of ['Table chat', 'Mafia']) await button(mafia, name).click();
  await expect(mafia.getByText('Only the Mafia read and write here.')).toBeVisible();
  await expect(mafia.getByRole('dialog').getByRole('heading', { name: 'Night 1' })).toBeVisible();
  await table.playOn({ until: 'day' });

  // In there nobody would see that the others look up again.
  await expect(mafia.getByText('Only the Mafia read and write here.')).toBeHidden();
  await phase(detective, 'Day 1');
  // A page that stayed where the night's button stands would tell who had one.
  await expect(detective.getByRole('heading', { name: 'Day 1' })).toBeInViewport();
  await expect(victim.getByText('You were eliminated. Watch it play out.')).toBeVisible();
  // Whoever still taps players as by night blocks none of them: only holding one opens the report.
  await player(victim, 'Lina').click({ button: 'right' });
  await expect(button(victim, 'Block Lina')).toBeVisible();
  await button(victim, 'Cancel').click();
  await player(victim, 'Maya').click();
  await expect(button(victim, /^Block/)).toHaveCount(0);
  await button(victim, 'Table chat').click();
  await expect(victim.getByText('You are out, so you can only read until the match ends.')).toBeVisible();
  await expect(victim.getByLabel('Message', { exact: true })).toHaveCount(0);
  await button(victim, 'Close').click();
  // At dawn the cards have shut by themselves.
  await expect(detective.getByText('Night 1: Noura is Mafia')).toBeHidden();
  await openCard(detective);
  await expect(detective.getByText('Night 1: Noura is Mafia')).toBeVisible();
  // And whoever comes back to a phone, in front of the others, finds the card shut.
  for (const state of ['hidden', 'visible'] as const) await turnTo(detective, state);
  await expect(detective.getByText('Night 1: Noura is Mafia')).toBeHidden();
  // An open chat tells nothing either: it looks alike to everybody.
  for (const page of [detective, mafia]) {
    await button(page, 'Table chat').click();
    await button(page, 'Mafia').click();
    await expect(page.getByText('Only the Mafia read and write here.')).toBeVisible();
  }
  await expect(mafia.getByLabel('Message', { exact: true })).toBeVisible();
  await expect(detective.getByLabel('Message', { exact: true })).toHaveCount(0);
  await mafia.getByLabel('Message', { exact: true }).fill('Lina next');
  await mafia.keyboard.press('Enter');
  await expect(mafia.getByText('Lina next')).toBeVisible();
  // The Mafia's chat must close on the way out as the card does, or the plan would lie open on
  // return.
  for (const state of ['hidden', 'visible'] as const) await turnTo(mafia, state);
  await expect(mafia.getByText('Lina next')).toBeHidden();
  await button(detective, 'Close').click();
  // The label names the present tag and each press moves to the next: Clear, Trust, Sus. Two
  // presses therefore leave Sus, which has to survive the reload while the opened card does not.
  for (const tag of ['Clear', 'Trust']) await button(detective, `Private tag for Noura: ${tag}`).click();
  await detective.reload();
  await expect(button(detective, 'Private tag for Noura: Sus')).toBeVisible();
  await expect(detective.getByText('Night 1: Noura is Mafia')).toBeHidden();

  await openCard(detective);
  // The number counts those already ready, so the detective sees 0, the Mafia 1 and then 2 with
  // their own. Maya and Lina complete the four who are still alive, and the vote opens.
  await button(detective, 'Ready to vote (0)').click();
  await button(mafia, 'Ready to vote (1)').click();
  await expect(button(mafia, 'Not ready yet (2)')).toBeVisible();
  await others(['maya', 'lina'], { action: 'ready_vote' });
  // Sets the size for the last check on this page, where the town's win must be wholly in view
  // without scrolling.
  await mafia.setViewportSize({ width: 360, height: 640 });
  await button(mafia, 'Skip vote').click();
  await expect(mafia.getByText('You skipped.')).toBeVisible();
  await phase(detective, 'Vote 1');
  await expect(detective.getByText('Night 1: Noura is Mafia')).toBeHidden();
  await choose(detective, 'Noura', 'Vote');
  await expect(detective.getByText('You voted for Noura.')).toBeVisible();
  // With Sami's vote that makes three against Noura, who skipped. The only Mafia is out, so the
  // town wins, and Omar wins with it although he was eliminated.
  await others(['maya', 'lina'], { action: 'cast_vote', targetSeat: 0 });
  await expect(mafia.getByText('The town wins.')).toBeInViewport({ ratio: 1 });
  await expect(victim.getByTestId('result-card')).toContainText('Our team won');
});

test('whoever only picks somebody by night, and shuts the card, has chosen all the same', async ({
  onlineTable,
}) => {
  // Seat 0 is falsy, which makes Noura the only Mafia.
  const players = TOWN.map((_, seatIndex) => ({
    seatIndex,
    role: seatIndex ? 'citizen' : 'mafia',
    alive: true,
  }));
  const table = await onlineTable({ game: 'mafia', players: TOWN, state: { players } });
  const page = await table.open('noura');
  // The fake clock is installed first and the page reloaded, so that its timers are set on that
  // clock from the start.
  await page.clock.install();
  await page.reload();
  await button(page, 'Everybody opens their card now').click();
  await player(page, 'Omar').click();
  // Shuts the card by pressing it again; 'Eliminate Omar' has not been pressed.
  await button(page, /^Mafia Each night/).click();
  const { phaseDeadlineAt } = (await table.record()).match as MafiaState;
  // Stops the page's clock half a second before the night ends, by which time the page must have
  // sent the bare pick by itself. In the record, seat 0 has then chosen seat 3, Omar.
  await page.clock.pauseAt(phaseDeadlineAt! - 500);
  await expect.poll(async () => (await table.record()).match).toMatchObject({ choices: { 0: 3 } });
});

test('what a partner writes by night shows in its own tab alone, and only the open card tells of it', async ({
  onlineTable,
  server,
}) => {
  // Seats 0 and 1, Noura and Sami, are the two Mafia.
  const players = TOWN.map((_, seatIndex) => ({
    seatIndex,
    role: seatIndex < 2 ? 'mafia' : 'citizen',
    alive: true,
  }));
  const table = await onlineTable({ game: 'mafia', players: TOWN, state: { players } });
  const page = await table.open('noura');
  const plan = { channel: 'evil', body: 'Omar tonight?' };
  await server.callAs('sami', `arcade/rooms/${table.id}/messages`, plan);
  await button(page, 'Everybody opens their card now').click();
  const told = page.getByText('New in the chat: Mafia');
  await expect(told.first()).toBeVisible();
  // Whoever sits beside them may be looking, and has no mark on their own phone.
  await expect(button(page, 'Table chat')).toHaveAccessibleDescription('');
  // Opening the chat shows the table's own tab, where the partner's message must not appear. As
  // the Mafia tab was not opened, the notice has to stay.
  await button(page, 'Table chat').click();
  await expect(page.getByText('No messages yet. Say hi to the table.')).toBeVisible();
  await button(page, 'Close').click();
  // Nor does it pass for read, or hide whether one's own choice has counted.
  await choose(page, 'Omar', 'Eliminate');
  await expect(page.getByText('Locked on Omar')).toBeVisible();
  // The notice stands in two places on the open card, and reading the Mafia tab has to clear both.
  await expect(told).toHaveCount(2);
  await button(page, 'Table chat').click();
  await button(page, 'Mafia').click();
  await expect(page.getByText('Omar tonight?')).toBeVisible();
  await button(page, 'Close').click();
  await expect(told).toHaveCount(0);

  // After the match that tab is gone, and nobody would find what a mark is about.
  await server.callAs('sami', `arcade/rooms/${table.id}/messages`, { channel: 'evil', body: 'We did it' });
  await expect(told).toHaveCount(2);
  await table.playOn({ until: 'finished' });
  await phase(page, 'Game over 1');
  await openCard(page);
  await expect(page.getByText(/^Each night, choose someone/)).toBeVisible();
});

test('an Arabic reader follows a match of Mafia without a word of English', async ({ onlineTable }) => {
  const table = await onlineTable({ game: 'mafia', players: TOWN, bots: false, until: 'vote' });
  const page = await table.open('noura', { locale: 'ar' });
  // Collects runs of two or more Latin letters from the visible text; a single letter is let
  // through. match gives null when it finds none, hence the empty list.
  const words = async () => (await page.locator('body').innerText()).match(/[A-Za-z]{2,}/g) ?? [];
  const names = expect.stringMatching(/^(Noura|Sami|Maya|Omar|Lina)$/);
  // The heading is awaited before the text is read, so the words belong to the phase being
  // checked. Playing on to the night then brings the second heading.
  for (const phase of ['التصويت 1', 'الليل 2']) {
    await expect(page.getByRole('heading', { name: phase })).toBeVisible();
    const read = await words();
    // Builds an expected list as long as the one found, so each word has to be a player's name and
    // an empty list passes.
    expect(read).toEqual(read.map(() => names));
    await table.playOn({ until: 'night' });
  }
});

/** The town as it is dealt, with these roles, and time for people to look at it. */
async function townOf(table: OnlineTable, roles: string[]) {
  // Starts from the players as dealt and replaces only their roles, keeping their other fields.
  // True and perceived role are set alike, so nobody is mistaken about their own. The day's
  // deadline is put an hour ahead, to keep it from passing in the middle of a test.
  const { players } = (await table.record()).match as WaterTowerState;
  const dealt = players.map((each, at) => ({ ...each, trueRole: roles[at], perceivedRole: roles[at] }));
  const state = { players: dealt, redHerringSeat: null, pacing: 'async', dayDeadlineAt: Date.now() + HOUR };
  await table.playOn({ state });
}

/**
 * In TOWN's order: Noura is the oracle, Sami the phantom, Maya the marksman, Omar the heir and
 * Lina the empath. A Storyteller at the table takes none of these places.
 */
const ROLES = ['oracle', 'phantom', 'marksman', 'heir', 'empath'];

test.describe('Water Tower', () => {
  test.beforeEach(async ({ cast, server }) => {
    await cast('teller');
    // Turns the feature on for this one username; the tables outside this group are played without
    // a Storyteller.
    await server.door('features', {
      name: 'watertower_storyteller',
      enabled: true,
      username: 'teller',
    });
  });

  test("a night is run from the Storyteller's console", async ({ onlineTable }) => {
    // This first table stays in its lobby and serves only to show who the Storyteller is; the
    // night is played at the second.
    const lobby = await onlineTable({ game: 'watertower', players: ['teller', 'noura'], lobby: true });
    const oracle = await lobby.open('noura');
    await expect(oracle.getByText('The Storyteller is Teller.')).toBeVisible();
    const table = await onlineTable({ game: 'watertower', players: ['teller', ...TOWN] });
    await townOf(table, ROLES);
    // Installed before the page goes to the table, so that the card's timer runs on the fake clock
    // and can be moved forward at the end.
    await oracle.clock.install();
    await oracle.goto(`/arcade/table/${table.id}`);
    const teller = await table.open('teller');

    await expect(button(oracle, /^Confirm/)).toHaveCount(0);
    await openCard(oracle);
    await expect(oracle.getByText('Oracle · Good')).toBeVisible();
    // The oracle has two picks, so a third pushes out the first: Omar is dropped, Sami and Lina
    // remain, and the button reads 2/2.
    for (const name of ['Omar', 'Sami', 'Lina']) await player(oracle, name).click();
    await expect(player(oracle, 'Omar')).toHaveAttribute('aria-pressed', 'false');
    await button(oracle, 'Confirm (2/2)').click();
    // What is tried afterwards changes nothing.
    await player(oracle, 'Omar').click();
    // Seats are shown counting from 1, so Sami and Lina are 2 and 5. The Storyteller reads the
    // same choice by name further down.
    await expect(oracle.getByText('Your choice is in: Seat 2, Seat 5')).toBeVisible();
    await expect(button(teller, 'Noura, Oracle · acted')).toBeVisible();
    await button(teller, 'Omar, Heir').click();
    await button(teller, 'Protected').click();
    await expect(button(teller, 'Protected')).toHaveAttribute('aria-pressed', 'true');
    await teller.keyboard.press('Escape');
    await button(teller, 'Maya').click();
    await expect(button(teller, 'Maya')).toHaveAttribute('aria-pressed', 'true');
    await button(teller, 'Next phase').click();

    await expect(teller.getByText('Chose: Sami, Lina')).toBeVisible();
    // Only on the card does one read that the Storyteller has written meanwhile.
    await expect(button(oracle, 'Everybody opens their card now')).toBeVisible();
    // Goes from the title up to its parent, because each entry has its own buttons and their names
    // alone would not tell which entry is meant.
    const item = (title: string) => teller.getByText(title, { exact: true }).locator('..');
    // By a slip: what was approved can still be replaced.
    await item('Oracle · Noura').getByRole('button', { name: 'Approve' }).click();
    await expect(item('Oracle · Noura')).toContainText('Approved');
    await item('Oracle · Noura').getByRole('button', { name: 'Override' }).click();
    // Blanks alone do not count as a message, so the button stays disabled until there is text.
    await teller.getByLabel('What this player learns').fill('  ');
    await expect(button(teller, 'Send override')).toBeDisabled();
    await teller.getByLabel('What this player learns').fill('The stars are silent.');
    await button(teller, 'Send override').click();
    await button(teller, 'Break dawn').click();
    await phase(teller, 'Dawn 1');
    await button(teller, 'Next phase').click();

    await phase(oracle, 'Day 1');
    // Only some have learnt something, and would else open theirs alone.
    await button(oracle, 'Everybody opens their card now').click();
    // What arrives is the text of the override and not what had been approved before it.
    await expect(oracle.getByText('Oracle: The stars are silent. · Night 1')).toBeVisible();
    // Then the phone lies on the table, where others would read it.
    await oracle.clock.fastForward(20_000);
    await expect(button(oracle, /^Tap to see your role/)).toBeVisible();
  });

  test('by day the town whispers, votes and shoots', async ({ onlineTable, server }) => {
    const table = await onlineTable({ game: 'watertower', players: ['teller', ...TOWN], until: 'day' });
    await townOf(table, ROLES);
    const teller = await table.open('teller');
    const oracle = await table.open('noura');
    const marksman = await table.open('maya');

    // Lina is picked before Noura's question comes in. The chat must go on showing 'To Lina', both
    // while the question is new and after it has been read.
    await teller.getByRole('button', { name: 'Lina', exact: true }).click();
    const question = { channel: 'storyteller', body: 'Am I poisoned?' };
    await server.callAs('noura', `arcade/rooms/${table.id}/messages`, question);
    await expect(button(teller, 'Table chat')).toHaveAccessibleDescription('Something is new');
    await button(teller, 'Table chat').click();
    await expect(teller.getByText('Am I poisoned?')).toBeVisible();
    await expect(teller.getByText('To Lina')).toBeVisible();
    await button(teller, 'Close').click();
    // Read by now, the question waits for its answer.
    await button(teller, 'Table chat').click();
    await expect(teller.getByText('To Lina')).toBeVisible();
    await button(teller, 'Close').click();
    await choose(oracle, 'Maya', 'Whisper with');
    await expect(marksman.getByText(/^Whisper in the table chat/)).toBeVisible();
    // Maya leaves, yet the offer returns on Noura's page: one of the two is enough to end a
    // whisper.
    await button(marksman, 'Leave the whisper with Noura').click();
    await expect(button(oracle, 'Whisper with Maya')).toBeVisible();
    await choose(oracle, 'Omar', 'Nominate');
    await expect(marksman.getByText('Omar is nominated')).toBeVisible();
    await expect(marksman.getByText('Execute Omar?')).toBeInViewport();
    await button(marksman, 'Vote yes').click();
    // Once a vote is in, the other answer goes away too.
    await expect(button(marksman, 'Vote no')).toBeHidden();
    await expect(button(teller, 'My notes')).toHaveCount(0);
    await phase(teller, 'Vote 1');
    await button(teller, 'Next phase').click();
    await phase(marksman, 'Day 1');
    // Two limits for one day: Noura has used her nomination, and Omar cannot be named again by
    // anybody. Maya still has hers, so Sami can be nominated.
    await expect(button(oracle, 'You nominated today')).toBeDisabled();
    await player(marksman, 'Omar').click();
    await expect(button(marksman, 'Omar was nominated today')).toBeDisabled();
    await player(marksman, 'Sami').click();
    await expect(button(marksman, 'Nominate Sami')).toBeEnabled();
    // A neighbour would learn from it who that is.
    await expect(button(marksman, 'Shoot Sami')).toHaveCount(0);
    await button(marksman, 'Everybody opens their card now').click();
    await button(marksman, 'Shoot Sami').click();
    // Maya's shot kills because Sami is the phantom; the Storyteller's console shows role and
    // death together.
    await expect(button(teller, /^Sami, Phantom · dead/)).toBeVisible();
  });
});

test('the town sleeps on for nobody who only awaits the news of the dawn', async ({ onlineTable }) => {
  const table = await onlineTable({ game: 'watertower', players: TOWN });
  // Reversed, the list makes Noura the empath, who has nothing to choose at night. toReversed
  // returns a copy, so ROLES stays as it is for the other tests.
  await townOf(table, ROLES.toReversed());
  await openCard(await table.open('noura'));
  // Opening the card is enough to be recorded as done: seat 0 gets an empty list of targets, and
  // the night need not wait for a choice.
  await expect.poll(async () => (await table.record()).match).toMatchObject({ nightActions: { 0: [] } });
});

test('in a small town the evil read that they have nobody to write to', async ({ onlineTable }) => {
  const table = await onlineTable({ game: 'watertower', players: TOWN });
  await townOf(table, ROLES);
  const phantom = await table.open('sami');
  // Sami is the phantom here and gets the Mafia tab, but with an explanation in place of a message
  // field.
  for (const name of ['Table chat', 'Mafia']) await button(phantom, name).click();
  await expect(phantom.getByText(/^In a town this small/)).toBeVisible();
  await expect(phantom.getByLabel('Message', { exact: true })).toHaveCount(0);
});

test('a nomination puts no vote under a finger that was on its way', async ({ onlineTable, server }) => {
  const table = await onlineTable({ game: 'watertower', players: TOWN, until: 'day' });
  await townOf(table, ROLES);
  const page = await table.open('noura');
  await player(page, 'Omar').click();
  // The tap is aimed at 'Nominate Omar' and tied to the words that Sami's call on the next line
  // brings up. If it went through to the buttons that come with them, it would cast Noura's vote.
  await tapUnread(page, button(page, 'Nominate Omar'), 'Lina is nominated');
  await server.callAs('sami', `arcade/rooms/${table.id}/action`, { action: 'nominate', targetSeat: 4 });
  await button(page, 'Vote no').click();
  await expect(button(page, 'Vote no')).toBeHidden();
  // Seat 0 is Noura. The recorded false is her deliberate no, which she could still press because
  // the earlier tap had not voted for her.
  const { nomination } = (await table.record()).match as WaterTowerState;
  expect(nomination.votes[0]).toBe(false);
});

test('town notes stay on the phone, and tell their writer of the vote', async ({ onlineTable, server }) => {
  const table = await onlineTable({ game: 'watertower', players: TOWN, until: 'day' });
  const page = await table.open('noura');
  // Presses buttons in the open dialog one after another. Exact names matter, since a guess
  // becomes part of the player's button: 'Maya' turns into 'Maya · Saboteur'.
  const press = async (...names: string[]) => {
    for (const name of names)
      await page.getByRole('dialog').getByRole('button', { name, exact: true }).first().click();
  };
  await button(page, 'My notes').click();
  // Saboteur replaces Heir, so only the later guess is in the name after the reload. Nothing is
  // pressed to save, neither for the guesses nor for the note.
  await press('Maya', 'Evil', 'Heir', 'Saboteur');
  await page.getByLabel('Notes on this villager').fill('Too quiet');
  await page.reload();
  await button(page, 'My notes').click();
  // Pressing Saboteur once more takes the guess back. That is why plain 'Maya' can be found again
  // after Close, while the note and the Evil mark are still there.
  await press('Maya · Saboteur', 'Saboteur');
  await expect(page.getByLabel('Notes on this villager')).toHaveValue('Too quiet');
  await expect(button(page, 'Evil')).toHaveAttribute('aria-pressed', 'true');
  await press('Close', 'Maya');
  // The notes stay open while Sami nominates Lina, so the phase and its seconds have to appear
  // inside the dialog.
  await server.callAs('sami', `arcade/rooms/${table.id}/action`, { action: 'nominate', targetSeat: 4 });
  await expect(page.getByRole('dialog')).toContainText(/Vote 1· \d+s/);
});
