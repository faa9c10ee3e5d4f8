import { Notice } from '@/design/controls/Notice';
import { Page } from '@/design/controls/Page';
import { useCopy } from '@/design/copy';

/** Stands in for a screen that a later release brings. */
export function NotBuiltYet({ title }: { title: [string, string] }) {
  const { copy, pick } = useCopy();
  return (
    <Page title={pick(title)}>
      <Notice message={copy('This screen is on its way.', 'هذه الشاشة في الطريق.')} />
    </Page>
  );
}
