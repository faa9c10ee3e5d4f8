import { useRouter } from 'expo-router';
import { useLatest } from '@/core/latest';
import { MessageCrypto, useMessages } from '@/messages/state/messages';
import type { Profile } from './profile';

/** Gives the function that finds or begins the conversation with a person, and answers its route. */
export function useConversationRoute() {
  const { initialize } = useMessages();
  return useLatest(async (userId: string) => {
    await initialize();
    return { pathname: '/chat/[id]', params: { id: await MessageCrypto.openRoom(userId) } } as const;
  });
}

export function useOpenSection({ username, id }: Profile): (section: string) => void {
  const router = useRouter();
  return (section) =>
    router.push({
      pathname: '/profile-section/[handle]/[section]',
      params: { handle: username || id, section },
    });
}
