/*
 * Shows one post, with a fresh screen for another id.
 */
import { useLocalSearchParams } from 'expo-router';
import { PostScreen } from '@/post/PostScreen';

type Params = { id: string; comment?: string; share?: string; edit?: string };

export default function PostDetailScreen() {
  const { id, comment, share, edit } = useLocalSearchParams<Params>();
  // Only these exact values count: share=timeline starts sharing and edit=1 editing, while
  // edit=true does neither.
  return (
    <PostScreen key={id} id={id} comment={comment} sharing={share === 'timeline'} editing={edit === '1'} />
  );
}
