import { router } from 'expo-router';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { request } from '@/core/api';
import { useOffline } from '@/core/connection';
import { isRefusal } from '@/core/failure';
import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';
import type { TokenName } from '@/design/theme';
import { Tap } from '@/platform/touch/tap';
import type { MessageData } from '../state/content';
import type { PostCardData } from '../state/records';
import { receivedCard } from './postCard';
import { RezembCardView } from './RezembCardView';

/** Whether the server signed the card, given as JSON; nothing while that is unknown. A verdict holds for no other card. */
function useGenuine(card: string | null): boolean | undefined {
  const [verdict, setVerdict] = useState<{ card: string; genuine: boolean }>();
  const offline = useOffline();
  // biome-ignore lint/correctness/useExhaustiveDependencies: what could not be asked is asked once there is a connection
  useEffect(() => {
    if (!card || verdict?.card === card) return;
    let wanted = true;
    request<{ genuine?: boolean }>('/api/mobile/posts/rezemb-card', {
      method: 'POST',
      body: JSON.parse(card) as PostCardData,
    })
      .then(({ genuine }) => genuine)
      .catch((failure) => (isRefusal(failure) ? false : undefined))
      .then((genuine) => wanted && genuine !== undefined && setVerdict({ card, genuine }));
    return () => {
      wanted = false;
    };
  }, [card, offline]);
  return verdict?.card === card ? verdict.genuine : undefined;
}

/** A post that was sent into a conversation. Anybody can write such a message, so it is faded until the server vouches for it. */
export function ChatPostCard({ data, tone = 'fg' }: { data: MessageData; tone?: TokenName }) {
  const { copy } = useCopy();
  const card = receivedCard(data);
  const complete = card.postId !== '' && card.sig !== '';
  const genuine = useGenuine(complete ? JSON.stringify(card) : null);
  if (!complete) return null;
  if (genuine === false) {
    return (
      // Grey cannot be read on the colour of one's own bubble.
      <Text size={13} tone={tone} style={tone === 'fg' && styles.refused}>
        {copy("This post card couldn't be verified.", 'ما قدرنا نتأكد من بطاقة الثوت.')}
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
