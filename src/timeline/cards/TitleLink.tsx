/*
 * Wraps its children in a link to a title's page, or in a plain box with the same style when there
 * is no title, so the layout rules stay the same. ActivityCard passes undefined for news and
 * check-ins to get the plain box.
 */
import { router } from 'expo-router';
import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { Tap } from '@/platform/touch/tap';
import { Box } from '@/platform/views/box';
import type { FeedRow } from '../feedRow';

export interface TitleLinkProps extends Pick<FeedRow, 'title'> {
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** Leads to the page of a film or show, where there is one. */
export function TitleLink({ title, style, children }: TitleLinkProps) {
  if (!title) return <Box style={style}>{children}</Box>;
  return (
    <Tap
      role="link"
      onPress={() =>
        router.push({ pathname: '/title/[kind]/[id]', params: { kind: title.kind, id: title.id } })
      }
      style={style}
    >
      {children}
    </Tap>
  );
}
