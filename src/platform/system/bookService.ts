import Constants from 'expo-constants';
import { type BookService, type SigningIdentity, STAND_IN } from './bookServiceTypes';

const api = process.env.EXPO_PUBLIC_BOOK_SEARCH;

/** Settings of the build. Without them our own server stands in for the service. */
export const bookService: BookService = api
  ? {
      api,
      site: process.env.EXPO_PUBLIC_BOOK_SITE || api,
      key: process.env.EXPO_PUBLIC_BOOK_SEARCH_KEY ?? '',
    }
  : STAND_IN.service;

/** The service honours its key only from the app that was signed with this certificate. */
export function bookSigningIdentity(): SigningIdentity | undefined {
  if (!api) return STAND_IN.identity;
  const packageName = Constants.expoConfig?.android?.package;
  const sha1 = process.env.EXPO_PUBLIC_SIGNING_SHA1;
  return packageName && sha1 ? { packageName, sha1 } : undefined;
}
