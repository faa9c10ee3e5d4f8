/*
 * Shows the message list with a button for a new chat.
 */
import { useState } from 'react';
import { BarButton } from '@/design/controls/bars';
import { Page } from '@/design/controls/Page';
import { MessagesPane } from '@/messages/list/MessagesPane';

export default function Messages() {
  // Held here because two children share it: the button in the bar opens the picker, and
  // MessagesPane reads it and can change it back.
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
