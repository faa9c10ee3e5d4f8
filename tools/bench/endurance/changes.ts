// What people do to posts that are there: they react, correct and delete, until their screen says that it is done.
import type { Page } from '@playwright/test';
import { button } from '../../../tests/app';
import type { Trouble } from './cuts';
import { orAnew } from './deeds';

/** As the screen has last said that a post is. */
export interface Changed {
  id: string;
  body: string;
  hasHeart: boolean;
  isDeleted: boolean;
}

/** More tries than any cut could spoil. */
const PATIENCE = 10;

/**
 * Looks before each attempt, so what is already done is not done twice. Ten attempts are made at
 * most, and the check after the tenth throws. An attempt that fails ends it at once, unless the
 * screen says by then that it is done.
 */
async function until(isDone: () => Promise<boolean>, attempt: () => Promise<unknown>): Promise<void> {
  for (let tries = 0; !(await isDone()); tries += 1) {
    if (tries === PATIENCE) throw new Error('It is not done after many tries.');
    // On a busy machine the screen may say so only when the next try has begun.
    await attempt().catch(async (failure) => {
      if (!(await isDone())) throw failure;
    });
  }
}

async function publish(page: Page, body: string): Promise<string> {
  // Made from the text alone: 'Draft 0.' gives android-Draft-0-, so sending the same draft again
  // carries the same key.
  const idempotencyKey = `android-${body.replace(/\W/g, '-')}`;
  const data = { kind: 'post', audience: 'friends', body, idempotencyKey };
  return (await (await page.request.post('/api/mobile/posts', { data })).json()).postId;
}

export async function keepChanging(page: Page, trouble: Trouble): Promise<Changed[]> {
  const changed: Changed[] = [];
  const editor = page.getByRole('textbox', { name: 'Edit moment' });
  const gone = page.getByText('This post was deleted, or is not open to you').first();

  async function fromMenu(entry: string) {
    await button(page, 'Post actions').click();
    await button(page, entry).click();
  }

  while (!trouble.isOver) {
    await trouble.serverIsUp;
    const body = `Draft ${changed.length}.`;
    const id = await publish(page, body).catch(() => undefined);
    // Nothing was added to changed, so the next round builds the same body and tries again.
    if (!id) continue;
    const post: Changed = { id, body, hasHeart: false, isDeleted: false };
    changed.push(post);
    const address = `/post/${id}`;
    const path = `**/api/mobile/posts/${id}`;
    // The notice counts as ready too, because a reload after a deletion that went through finds no
    // post to act on.
    const place = { address, ready: button(page, 'Post actions').or(gone) };
    await trouble.open(place);

    await orAnew(trouble, place, async () => {
      const pill = button(page, /^React or reply/).first();
      await until(
        async () => (await pill.getAttribute('aria-label')) === 'React or reply. 1',
        async () => {
          await pill.click();
          await trouble.press(button(page, 'React heart'), `${path}/reactions`, place);
          // What did not arrive is taken back.
          await page.waitForTimeout(500);
        },
      );
      // Set once the screen has shown the heart. If the deed throws, orAnew catches it and the
      // record keeps what was last seen.
      post.hasHeart = true;
    });

    // The post is already counted here, so 'Draft 0.' becomes 'Corrected 1.'
    const words = `Corrected ${changed.length}.`;
    await orAnew(trouble, place, async () => {
      await until(
        async () => (await editor.isHidden()) && (await page.getByText(words).isVisible()),
        async () => {
          // A try that failed may have left the editor open, and then the menu is not needed.
          if (await editor.isHidden()) await fromMenu('Edit');
          await editor.fill(words);
          await trouble.press(button(page, 'Save'), path, place, words);
          await page.waitForTimeout(500);
        },
      );
      post.body = words;
    });

    // Posts at an odd count stay; the second, fourth and so on go on to be deleted.
    if (changed.length % 2) continue;
    await orAnew(trouble, place, async () => {
      await until(
        async () => !page.url().endsWith(address) || (await gone.isVisible()),
        async () => {
          await fromMenu('Delete');
          const yes = page.getByRole('alertdialog').getByRole('button', { name: 'Delete' });
          await trouble.press(yes, path, place);
          await page.waitForTimeout(500);
        },
      );
      post.isDeleted = true;
    });
  }
  return changed;
}

/** How many posts are not as their author's screen said. */
export async function countWrong(page: Page, changed: readonly Changed[]): Promise<number> {
  const areRight = await Promise.all(
    changed.map(async ({ id, body, hasHeart, isDeleted }) => {
      const answer = await page.request.get(`/api/mobile/posts/${id}`);
      // No post to read is right only if its deletion was shown. One that still opens must be
      // undeleted and match in text and heart.
      if (!answer.ok()) return isDeleted;
      const { post } = await answer.json();
      return !isDeleted && post.body === body && (post.viewerReaction === 'heart') === hasHeart;
    }),
  );
  return areRight.filter((isRight) => !isRight).length;
}
