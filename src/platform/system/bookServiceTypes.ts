import { serverOrigin } from '../network/origin';

const ORIGIN = serverOrigin.replace(/\/+$/, '');

export interface BookService {
  api: string;
  /** Where its covers lie. */
  site: string;
  key: string;
}

export interface SigningIdentity {
  packageName: string;
  sha1: string;
}

/** Our own server answers in the service's form and checks neither key nor signature. */
export const STAND_IN: { service: BookService; identity: SigningIdentity } = {
  service: { api: ORIGIN, site: ORIGIN, key: 'none' },
  identity: { packageName: 'none', sha1: 'none' },
};
