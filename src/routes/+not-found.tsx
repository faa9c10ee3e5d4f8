import { EntryRedirect } from '@/core/shell/EntryRedirect';

/** A link to a page that this version does not have. */
export default function UnknownPage() {
  return <EntryRedirect to="/" />;
}
