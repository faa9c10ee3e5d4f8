/*
 * Shows the published page with the given slug, or a notice when there is none to show. The page
 * is looked up afresh on each render, so what is drawn follows the published pages and the
 * reader's access. Its blocks then go one by one to `PageBlockView`.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { serverNow } from '@/core/time/serverNow';
import { KeyboardAvoider } from '@/platform/keys/keyboard';
import { useAppearance } from '../appearance';
import { Notice } from '../controls/Notice';
import { Page } from '../controls/Page';
import { RevealingList } from '../controls/Revealed';
import { twinText } from '../publication/pages';
import { livePages, useDesignRevision } from '../publication/store';
import { type OpenLink, PageBlockView } from './PageBlocks';
import { usePageAccess } from './pageAccess';

/** A page that the server publishes: it may change, or go, while it is read. */
export function PublishedPage({ slug, openLink }: { slug: string; openLink: OpenLink }) {
  const { locale } = useAppearance();
  const { canSee } = usePageAccess();
  // `serverNow` is passed as the initializer and runs at mount, so later renders keep judging by
  // the time of opening.
  const [openedAt] = useState(serverNow);
  useDesignRevision();
  // Until the feature flags have loaded, `canSee` is false for a page that requires one: the
  // notice stands first, and the page replaces it if its flag arrives as true.
  const page = livePages(openedAt).find((each) => each.slug === slug && canSee(each));

  return (
    <Page title={page ? twinText(page, 'title', locale) : 'Zemb'}>
      <KeyboardAvoider style={styles.frame}>
        <RevealingList style={styles.content}>
          {page ? (
            page.blocks.map((block, place) => (
              // A form keeps what was typed in it when the page changes around it.
              <PageBlockView
                key={block.type === 'form' ? block.id : place}
                block={block}
                page={page.slug}
                locale={locale}
                openLink={openLink}
              />
            ))
          ) : (
            <Notice message="This page is no longer available." />
          )}
        </RevealingList>
      </KeyboardAvoider>
    </Page>
  );
}

const styles = StyleSheet.create({
  frame: { flex: 1 },
  content: { padding: 20, gap: 16 },
});
