import type { ErrorBoundaryProps } from 'expo-router';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { failureMessage, noWayThrough } from '@/core/failure';
import { reportError } from '@/core/notices/PlatformBanner';
import { Action } from '@/design/controls/Action';
import { Notice, type NoticeProps } from '@/design/controls/Notice';
import { useCopy } from '@/design/copy';
import { useZuiTheme } from '@/design/theme';
import { useGoBack } from './goBack';

/** Stands in place of the whole app when something beside the screens threw while it was drawn. */
export const AppFailure = (props: ErrorBoundaryProps) => <Failure {...props} />;

/** Stands in place of a screen that threw while it was drawn. The rest of the app goes on. */
export function ScreenFailure(props: ErrorBoundaryProps) {
  return <Failure {...props} leave={useGoBack()} />;
}

/** Stands in place of a screen whose code has not arrived yet. */
export function ScreenMissing({ retry }: { retry(): void }) {
  return <InPlace message={failureMessage(noWayThrough())} retry={retry} leave={useGoBack()} />;
}

/** The same for a part of a screen, which leads nowhere back by itself. */
export const PartMissing = ({ retry }: { retry(): void }) => (
  <InPlace message={failureMessage(noWayThrough())} retry={retry} />
);

function Failure({ error, ...way }: ErrorBoundaryProps & { leave?(): void }) {
  const { copy } = useCopy();
  useEffect(() => reportError(error, false), [error]);
  return <InPlace message={copy('This screen could not be shown.', 'ما قدرنا نعرض هذي الشاشة.')} {...way} />;
}

function InPlace({ leave, ...notice }: NoticeProps & { leave?(): void }) {
  const theme = useZuiTheme();
  return (
    <View role="alert" style={[styles.screen, { backgroundColor: theme.token('bg') }]}>
      <Notice {...notice} />
      {leave && <Action quiet label="Back" onPress={leave} />}
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1, alignItems: 'center', justifyContent: 'center' } });
