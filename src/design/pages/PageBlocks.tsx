/*
 * Renders one block of a published page according to its type. Texts are looked up with `twinText`
 * for the locale, and forms are left to `PublishedForm`. Buttons, link rows and cards with a link
 * all go through `PageLink`, which calls the caller's `openLink` and shows the message of whatever
 * it throws.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { dotted } from '@/core/dotted';
import { Picture } from '@/platform/pictures/picture';
import { Action } from '../controls/Action';
import { Notice } from '../controls/Notice';
import { font } from '../fonts';
import { type PageBlock, twinText } from '../publication/pages';
import { Text } from '../Text';
import { useZuiTheme } from '../theme';
import { PublishedForm } from './PublishedForm';

/** Throws when the link leads nowhere. */
export type OpenLink = (link: string) => void;

interface LinkProps {
  openLink: OpenLink;
  label: string;
  link: string;
  quiet?: boolean;
}

/** A page may hold links to screens that this version does not open: it says so in place of the tap's effect. */
function PageLink({ label, link, quiet, openLink }: LinkProps) {
  // Empty means that there is nothing to show. Each link keeps its own refusal, so a notice stands
  // under the link that was tapped.
  const [refusal, setRefusal] = useState('');
  const open = () => {
    try {
      // Clears the notice of an earlier tap first, so a link that opens this time does not keep
      // it.
      setRefusal('');
      openLink(link);
    } catch (error) {
      // Only what `openLink` throws during the call lands here; a promise that rejects later would
      // not. The text is shown as it is, so it should be fit for readers.
      setRefusal((error as Error).message);
    }
  };
  return (
    <View>
      <Action label={label} quiet={quiet} onPress={open} />
      {refusal !== '' && <Notice message={refusal} />}
    </View>
  );
}

interface BlockProps {
  block: PageBlock;
  /** The slug of the page that holds the block. */
  page: string;
  locale: string;
  openLink: OpenLink;
}

export function PageBlockView({ block, page, locale, openLink }: BlockProps) {
  const theme = useZuiTheme();
  const color = theme.token('fg');
  // Shared by text blocks and the text of cards, so both read alike.
  const body = [font(16), styles.body, { color }];
  switch (block.type) {
    case 'heading':
      return (
        <Text role="heading" size={24} weight="bold" style={{ color }}>
          {twinText(block, 'text', locale)}
        </Text>
      );
    case 'text':
      return <Text style={body}>{twinText(block, 'text', locale)}</Text>;
    // A picture without an aspect is laid out at 1.5, so 300 wide becomes 200 high. `contain` fits
    // a picture of another shape inside that box without cropping it.
    case 'image':
      return (
        <Picture
          uri={block.url}
          label={twinText(block, 'alt', locale)}
          fit="contain"
          style={[styles.picture, { aspectRatio: block.aspect ?? 1.5 }]}
        />
      );
    case 'button':
      return <PageLink label={twinText(block, 'label', locale)!} link={block.link} openLink={openLink} />;
    // Title and subtitle are joined into one label, so the row is a single action.
    case 'link_row': {
      const label = [twinText(block, 'title', locale), twinText(block, 'subtitle', locale)];
      return <PageLink quiet label={dotted(...label)} link={block.link} openLink={openLink} />;
    }
    // Image, title and link are each left out when the block has none. The card itself takes no
    // tap: only the action at its end opens the link.
    case 'card':
      return (
        <View style={styles.card}>
          {block.image && <Picture uri={block.image} style={[styles.picture, styles.cardPicture]} />}
          {block.title && (
            <Text size={20} weight="bold" style={{ color }}>
              {twinText(block, 'title', locale)}
            </Text>
          )}
          <Text style={body}>{twinText(block, 'text', locale)}</Text>
          {block.link && <PageLink quiet label="Open" link={block.link} openLink={openLink} />}
        </View>
      );
    case 'divider':
      return <View style={[styles.divider, { backgroundColor: theme.token('border') }]} />;
    case 'form':
      return <PublishedForm page={page} block={block} />;
    // A type not handled above draws nothing, and the page's other blocks are unaffected.
    default:
      return null;
  }
}

const styles = StyleSheet.create({
  body: { lineHeight: 25 },
  picture: { width: '100%' },
  card: { gap: 12 },
  cardPicture: { aspectRatio: 1.5, borderRadius: 12 },
  divider: { height: 1 },
});
