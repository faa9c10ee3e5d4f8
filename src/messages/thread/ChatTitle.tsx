/*
 * Draws the heading of a chat and, in a one-to-one thread whose other user has given a location, a
 * second line with that city and its weather.
 */
import { useWeather } from '@/core/data/useWeather';
import { english } from '@/design/sentence';
import { Text } from '@/design/Text';
import type { Thread } from './chatMessage';

const line = { maxWidth: '100%', textAlign: 'center' } as const;

/** The conversation's name, over the other person's city and its weather. */
export function ChatTitle({ thread }: { thread?: Thread }) {
  // A group, a thread that is not there yet and a blank location all end as '', which still goes
  // to the hook but hides the second line.
  const city = (!thread?.isGroup && thread?.otherUser.location?.trim()) || '';
  const weather = useWeather(city, 'en');
  const name = thread?.groupName || thread?.otherUser.name || 'Messages';
  return (
    <>
      <Text role="heading" level={1} numberOfLines={1} size={17} weight="bold" tone="fg" style={line}>
        {name}
      </Text>
      {city !== '' && (
        <Text numberOfLines={1} size={12} tone="quiet" style={line}>
          {english(weather ? '{city} | {weather}' : '{city}', { city, weather })}
        </Text>
      )}
    </>
  );
}
