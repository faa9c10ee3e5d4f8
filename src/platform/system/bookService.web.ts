import { type BookService, type SigningIdentity, STAND_IN } from './bookServiceTypes';

// A page cannot prove who it is, so the service's key stays out of the web build: it asks our own server.
export const bookService: BookService = STAND_IN.service;

export const bookSigningIdentity = (): SigningIdentity | undefined => STAND_IN.identity;
