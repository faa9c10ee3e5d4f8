import { useCallback, useEffect, useState } from 'react';
import { request } from '@/core/api';
import { useToday } from '../time/whileShown';
import { useCalls } from '../wanted';
import { useRefreshWhenShown } from './refreshWhenShown';

/** A city's weather in a few words, in the account's language unless one is named; empty while today's is unknown. */
export function useWeather(city: string | undefined, lang?: 'en'): string {
  const [weather, setWeather] = useState({ city: '', day: '', label: '' });
  const day = useToday();
  const calls = useCalls();
  const ask = useCallback(() => {
    const wanted = calls.begin();
    if (!city) return;
    request<{ label?: string }>(`/api/weather?city=${encodeURIComponent(city)}${lang ? `&lang=${lang}` : ''}`)
      .then(({ label = '' }) => wanted() && setWeather({ city, day, label }))
      .catch(() => {});
  }, [calls, city, day, lang]);
  useEffect(ask, [ask]);
  useRefreshWhenShown(ask);
  return weather.city === city && weather.day === day ? weather.label : '';
}
