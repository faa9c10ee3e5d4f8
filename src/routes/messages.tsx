import { useState } from 'react';
import { useNextScreens } from '@/core/shell/nextScreens';
import { BarButton } from '@/design/controls/bars';
import { Page } from '@/design/controls/Page';
import { MessagesPane } from '@/messages/list/MessagesPane';

const NEXT = [() => import('./chat/[id]')];

export default function Messages() {
  useNextScreens(NEXT);
  const [pickerOpen, setPickerOpen] = useState(false);
  return (
    <Page
      title="Messages"
      compactHeader
      trailing={<BarButton compact icon="add" label="New chat" onPress={() => setPickerOpen(true)} />}
    >
      <MessagesPane pickerOpen={pickerOpen} onPickerChange={setPickerOpen} />
    </Page>
  );
}
