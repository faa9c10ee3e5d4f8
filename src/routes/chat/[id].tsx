/*
 * Shows the chat named in the address; the key gives another id a fresh screen.
 */
import { useLocalSearchParams } from 'expo-router';
import { ChatScreen } from '@/messages/thread/ChatScreen';

export default function Chat() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <ChatScreen key={id} threadId={id} />;
}
