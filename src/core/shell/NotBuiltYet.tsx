import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Notice } from '@/design/controls/Notice';
import { Page } from '@/design/controls/Page';
import { useCopy } from '@/design/copy';

/** Stands in for a screen that a later release brings, with what already works of it. */
export function NotBuiltYet({ title, children }: { title: [string, string]; children?: ReactNode }) {
  const { copy, pick } = useCopy();
  return (
    <Page title={pick(title)}>
      <Notice message={copy('This screen is on its way.', 'هذه الشاشة في الطريق.')} />
      <View style={{ paddingHorizontal: 20 }}>{children}</View>
    </Page>
  );
}
