import { router } from 'expo-router';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { request } from '@/core/api';
import { useOffline } from '@/core/connection';
import { failureMessage, isGone, isRefusal } from '@/core/failure';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import type { TokenName } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import type { MessageData } from '../state/content';
import type { PostCardData } from '../state/records';
import { receivedCard } from './postCard';
import { RezembCardView } from './RezembCardView';

interface Verdict {
  /** Whether the server stands by the card; nothing while that is unknown. */
  genuine?: boolean;
  /** What it says of a post that was deleted. */
  gone?: string;
}

/** Asks the server about a card, given as JSON. A verdict holds for no other card. */
function useVerdict(card: string | null): Verdict {
  const [verdict, setVerdict] = useState<Verdict & { card: string }>();
  const offline = useOffline();
  // biome-ignore lint/correctness/useExhaustiveDependencies: what could not be asked is asked once there is a connection
  useEffect(() => {
    if (!card || verdict?.card === card) return;
    let wanted = true;
    request<Verdict>('/api/mobile/posts/rezemb-card', {
      method: 'POST',
      body: JSON.parse(card) as PostCardData,
    })
      .catch((failure) => ({
        genuine: isRefusal(failure) ? false : undefined,
        gone: isGone(failure) ? failureMessage(failure) : undefined,
      }))
      .then(({ genuine, gone }) => wanted && genuine !== undefined && setVerdict({ card, genuine, gone }));
    return () => {
      wanted = false;
    };
  }, [card, offline]);
  return verdict?.card === card ? verdict : {};
}

/** A post that was sent into a conversation. Anybody can write such a message, so it is faded until the server vouches for it. */
export function ChatPostCard({ data, tone = 'fg' }: { data: MessageData; tone?: TokenName }) {
  const { copy } = useCopy();
  const card = receivedCard(data);
  const complete = card.postId !== '' && card.sig !== '';
  const { genuine, gone } = useVerdict(complete ? JSON.stringify(card) : null);
  if (!complete) return null;
  if (genuine === false) {
    return (
      // Grey cannot be read on the colour of one's own bubble.
      <Text size={13} tone={tone} style={tone === 'fg' && styles.refused}>
        {gone ?? copy("This post card couldn't be verified.", 'ما قدرنا نتأكد من بطاقة الثوت.')}
      </Text>
    );
  }
  return (
    <View style={styles.column}>
      <View style={!genuine && styles.waiting}>
        <RezembCardView card={card} />
      </View>
      {genuine && (
        <Tap role="button" margin={6} onPress={() => router.push(`/post/${encodeURIComponent(card.postId)}`)}>
          <Text size={13} weight="semibold" tone={tone}>
            {copy('Open post', 'افتح الثوت')}
          </Text>
        </Tap>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  column: { maxWidth: 280, minWidth: 200, gap: 6 },
  waiting: { opacity: 0.55 },
  refused: { color: '#8a8a8a' },
});
