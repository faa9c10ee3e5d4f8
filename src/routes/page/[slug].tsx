import { useLocalSearchParams } from 'expo-router';
import { PublishedPage } from '@/design/pages/PublishedPage';
import { openAppLink } from '@/messages/links';

export default function PublishedPageRoute() {
  const { slug } = useLocalSearchParams<{ slug: string }>();
  return <PublishedPage slug={slug} openLink={openAppLink} />;
}
