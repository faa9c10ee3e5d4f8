/*
 * Shows the published page that the slug names, and gives it openAppLink to handle the links in
 * its text.
 */
import { useLocalSearchParams } from 'expo-router';
import { PublishedPage } from '@/design/pages/PublishedPage';
import { openAppLink } from '@/messages/text/openAppLink';

export default function PublishedPageRoute() {
  const { slug } = useLocalSearchParams<{ slug: string }>();
  return <PublishedPage slug={slug} openLink={openAppLink} />;
}
