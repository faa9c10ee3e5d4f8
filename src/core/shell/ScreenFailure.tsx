import type { ErrorBoundaryProps } from 'expo-router';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { reportError } from '@/core/notices/PlatformBanner';
import { Action } from '@/design/controls/Action';
import { Notice } from '@/design/controls/Notice';
import { useCopy } from '@/design/copy';
import { useZuiTheme } from '@/design/theme';
import { useGoBack } from './goBack';

/** Stands in place of the whole app when something beside the screens threw while it was drawn. */
export const AppFailure = (props: ErrorBoundaryProps) => <Failure {...props} />;

/** Stands in place of a screen that threw while it was drawn. The rest of the app goes on. */
export function ScreenFailure(props: ErrorBoundaryProps) {
  return <Failure {...props} leave={useGoBack()} />;
}

function Failure({ error, retry, leave }: ErrorBoundaryProps & { leave?(): void }) {
  const theme = useZuiTheme();
  const { copy } = useCopy();
  useEffect(() => reportError(error, false), [error]);
  return (
    <View role="alert" style={[styles.screen, { backgroundColor: theme.token('bg') }]}>
      <Notice message={copy('This screen could not be shown.', 'ما قدرنا نعرض هذي الشاشة.')} retry={retry} />
      {leave && <Action quiet label="Back" onPress={leave} />}
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1, alignItems: 'center', justifyContent: 'center' } });
