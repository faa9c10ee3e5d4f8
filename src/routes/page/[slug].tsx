import { useLocalSearchParams } from 'expo-router';
import { PublishedPage } from '@/design/pages/PublishedPage';

export default function PublishedPageRoute() {
  const { slug } = useLocalSearchParams<{ slug: string }>();
  return <PublishedPage slug={slug} />;
}
