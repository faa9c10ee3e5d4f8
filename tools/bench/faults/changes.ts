// What people do to posts that are there: they react, correct and delete, until their screen says that it is done.
import { expect, type Page } from '@playwright/test';
import { button } from '../../../tests/composer';
import type { Trouble } from './cuts';
import { orAnew } from './deeds';

/** As the screen has last said that a post is. */
export interface Changed {
  id: string;
  body: string;
  isDeleted: boolean;
}

/**
 * The key follows from the text: 'Draft 3.' gives 'android-Draft-3-'. A try that failed adds
 * nothing to `changed`, so the next one sends the same text and key, by which the server can tell
 * a repeat from a new post.
 */
async function publish(page: Page, body: string): Promise<string> {
  const data = {
    kind: 'post',
    audience: 'friends',
    body,
    idempotencyKey: `android-${body.replace(/\W/g, '-')}`,
  };
  return (await (await page.request.post('/api/mobile/posts', { data })).json()).postId;
}

export async function keepChanging(page: Page, trouble: Trouble): Promise<Changed[]> {
  const changed: Changed[] = [];
  const editor = page.getByRole('textbox', { name: 'Edit moment' });
  const gone = page.getByText('This post is no longer available').first();
  const reacted = button(page, 'React or reply. 1').first();

  async function fromMenu(entry: string) {
    await button(page, 'Post actions').click();
    await button(page, entry).click();
  }

  while (!trouble.isOver) {
    const body = `Draft ${changed.length}.`;
    await trouble.serverIsUp;
    const id = await publish(page, body).catch(() => undefined);
    if (!id) continue;
    const address = `/post/${id}`;
    const paths = `**/api/mobile/posts/${id}`;
    // A cut may come after the deletion has gone through, so the place also counts as open when
    // the post is gone.
    const place = { address, ready: button(page, 'Post actions').or(gone) };
    const post: Changed = { id, body, isDeleted: false };
    changed.push(post);

    await orAnew(trouble, place, async () => {
      await trouble.open(place);
      while (!(await reacted.isVisible())) {
        await button(page, /^React or reply/)
          .first()
          .click();
        await trouble.press(button(page, 'React heart'), `${paths}/reactions`, place);
        // What was refused is taken back.
        await page.waitForTimeout(500);
      }
    });

    const text = `Corrected ${changed.length}.`;
    await orAnew(trouble, place, async () => {
      // The text alone is not enough: while the editor is open, the correction is not finished on
      // the screen.
      while (!(await page.getByText(text, { exact: true }).isVisible()) || (await editor.isVisible())) {
        if (!(await editor.isVisible())) await fromMenu('Edit');
        await editor.fill(text);
        await trouble.press(button(page, 'Save'), paths, place, text);
        // A disabled Save is still at work; the loop looks again once it has closed or can be
        // pressed.
        await expect(button(page, 'Save').and(page.locator('[aria-disabled=true]'))).toHaveCount(0);
        await page.waitForTimeout(300);
      }
      // Set only once the screen shows it, for `countWrong` holds the server to this record.
      post.body = text;
    });

    // `changed` already holds this post, so the first, third and fifth stay and the second, fourth
    // and sixth are deleted.
    if (changed.length % 2) continue;
    await orAnew(trouble, place, async () => {
      // Leaving the post's address counts as done, as does the notice that it is gone.
      while (page.url().endsWith(address) && !(await gone.isVisible())) {
        await fromMenu('Delete');
        const sure = page.getByRole('alertdialog').getByRole('button', { name: 'Delete' });
        await trouble.press(sure, paths, place);
        await page.waitForTimeout(500);
      }
      post.isDeleted = true;
    });
  }
  return changed;
}

/** How many posts are not as their author's screen said. */
export async function countWrong(page: Page, changed: readonly Changed[]): Promise<number> {
  const areRight = await Promise.all(
    changed.map(async ({ id, body, isDeleted }) => {
      const answer = await page.request.get(`/api/mobile/posts/${id}`);
      // A deleted post is right only if the answer is 404. A kept post with a failed answer is
      // wrong, whatever the reason.
      if (isDeleted || !answer.ok()) return isDeleted && answer.status() === 404;
      const { post } = await answer.json();
      return post.body === body && post.viewerReaction === 'heart';
    }),
  );
  return areRight.filter((isRight) => !isRight).length;
}
