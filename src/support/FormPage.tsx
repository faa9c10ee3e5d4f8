/*
 * Lays out a titled, scrolling form around a remote answer: the introduction first, then the form,
 * an error or a spinner. The children function runs only once there is data, so callers needn't
 * handle a missing answer.
 */
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import type { RemoteData } from '@/core/data/remote';
import { Loading } from '@/design/controls/Loading';
import { Notice } from '@/design/controls/Notice';
import { Page } from '@/design/controls/Page';
import { Text } from '@/design/Text';
import { KeyboardAvoider } from '@/platform/keys/keyboard';

interface FormPageProps<T> {
  title: string;
  introduction: string;
  remote: RemoteData<T>;
  children(data: T): ReactNode;
}

/** A page on which a member sends us something: a few words, and then whatever the server's answer allows. */
export function FormPage<T>({ title, introduction, remote: { data, error }, children }: FormPageProps<T>) {
  // Data comes before error: with both present the form stays and the error isn't drawn here.
  // "handled" lets a button take a tap while the keyboard is open.
  return (
    <Page title={title} compactHeader>
      <KeyboardAvoider style={styles.fill}>
        <ScrollView contentContainerStyle={styles.content} keyboardShouldPersistTaps="handled">
          <Text size={14} tone="quiet">
            {introduction}
          </Text>
          {data ? children(data) : error ? <Notice message={error} /> : <Loading />}
        </ScrollView>
      </KeyboardAvoider>
    </Page>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 }, content: { padding: 20, gap: 20 } });
