/*
 * Lays out a post as an avatar beside one column: sticker, name, tags, feeling, title card, then
 * the words or what replaces them. `showsBody` decides whether the name stands alone or runs
 * together with the text, so exactly one author line is drawn. While the post is veiled, a reveal
 * button replaces the words, the passed-on card, the invite, the character's name and the link.
 * The veil state and the metadata line belong to the caller.
 */
import { router } from 'expo-router';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Action } from '@/design/controls/Action';
import { Text } from '@/design/Text';
import { useZuiTheme } from '@/design/theme';
import { InviteCard } from '@/messages/cards/door';
import { RezembCardView } from '@/messages/cards/RezembCardView';
import { arcadeLink } from '@/messages/text/arcadeLink';
import { openUrl } from '@/platform/system/openUrl';
import { AuthorLine } from '@/timeline/atoms/AuthorText';
import { FeelingLine, TaggedLine } from '@/timeline/atoms/CaptionLines';
import type { FeedRow, RowActions } from '@/timeline/feedRow';
import type { Post } from '@/timeline/post';
import { PersonAvatar } from '../PersonAvatar';
import { authorOpener } from './layouts';
import { PackSticker } from './PackSticker';
import { TargetCard } from './TargetCard';

export interface ThoughtProps {
  post: Post;
  row: FeedRow;
  actions: RowActions;
  veiled: boolean;
  /**
   * Must make the caller pass `veiled` as false; nothing is remembered here.
   */
  reveal(): void;
  onPack(packId: string): void;
  metadata: ReactNode;
}

function LinkButton({ post: { linkUrl, linkPreviewDomain, linkPreviewTitle } }: { post: Post }) {
  if (!linkUrl || !/^https?:\/\//.test(linkUrl) || !linkPreviewDomain) return null;
  return (
    <Action
      quiet
      label={linkPreviewTitle || linkPreviewDomain}
      onPress={() => openUrl(linkUrl).catch(() => {})}
    />
  );
}

/** A post that is mostly words. */
export function Thought({ post, row, actions, veiled, reveal, onPack, metadata }: ThoughtProps) {
  // Author and body share one ink, so the name line looks the same with or without text.
  const { token } = useZuiTheme();
  const { kind, body, rezemb, rezembOf } = row;
  const openAuthor = authorOpener(row, actions.openProfile);
  const author = { name: row.authorName, ink: token('fg'), textInk: token('fg'), onOpen: openAuthor };
  // A passed-on post shows its card instead of its own body. The test is for an exactly empty
  // string, so a body of spaces still counts as text.
  const showsBody = !veiled && !rezemb && body !== '';
  // Looked for only when the body may be seen, which keeps an invite from showing through the
  // veil. If one is found, its caption replaces the body and the room gets a card of its own.
  const invite = showsBody ? arcadeLink(body) : null;
  const words = invite ? invite.caption : body;
  // Without an original id the card receives no handler.
  const openOriginal = rezembOf
    ? () => router.push({ pathname: '/post/[id]', params: { id: rezembOf } })
    : undefined;

  return (
    <View style={[styles.block, { borderColor: token('border') }]}>
      <PersonAvatar name={row.authorName} picture={row.avatar} size={36} onOpen={openAuthor} />
      <View style={styles.column}>
        {kind === 'sticker' && row.photos.length > 0 && (
          <PackSticker
            uri={row.photos[0]}
            size={184}
            author={row.authorName}
            packId={post.stickerPackId}
            label="Open sticker pack"
            onPack={onPack}
          />
        )}
        {!showsBody && <AuthorLine {...author} />}
        <TaggedLine row={row} actions={actions} tone="quiet" />
        <FeelingLine feeling={row.feeling} tone="quiet" />
        {!!row.targetTitle && <TargetCard row={row} />}
        {veiled ? (
          <Action quiet label="Spoiler — tap to reveal" onPress={reveal} />
        ) : (
          <>
            {rezemb && <RezembCardView card={rezemb} label open={openOriginal} />}
            {showsBody && (
              <AuthorLine
                {...author}
                text={kind === 'character_quote' ? `“${words}”` : words}
                italic={kind === 'character_quote' || kind === 'quote'}
              />
            )}
            {invite && <InviteCard roomId={invite.roomId} />}
            {!!post.characterName && (
              <Text size={14} weight="semibold" tone="quiet">{`— ${post.characterName}`}</Text>
            )}
            <LinkButton post={post} />
          </>
        )}
        {metadata}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  block: {
    flexDirection: 'row',
    gap: 10,
    paddingHorizontal: 10,
    paddingVertical: 12,
    borderBottomWidth: 1,
  },
  column: { flex: 1, gap: 6 },
});
