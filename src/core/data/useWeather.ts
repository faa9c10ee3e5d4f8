import { useEffect, useState } from 'react';
import { request } from '@/core/api';

/** A city's weather in a few words, in the account's language unless one is named; empty while it is unknown. */
export function useWeather(city: string | undefined, lang?: 'en'): string {
  const [weather, setWeather] = useState({ city: '', label: '' });
  useEffect(() => {
    if (!city) return;
    let wanted = true;
    request<{ label?: string }>(`/api/weather?city=${encodeURIComponent(city)}${lang ? `&lang=${lang}` : ''}`)
      .then(({ label = '' }) => wanted && setWeather({ city, label }))
      .catch(() => {});
    return () => {
      wanted = false;
    };
  }, [city, lang]);
  return weather.city === city ? weather.label : '';
}
