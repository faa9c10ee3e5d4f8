/*
 * Asks for a friend code in a pop-up and hands it to `onSend`. It makes no request and does not
 * close itself: its owner tells it through `busy` and `error` how the sending goes, and takes it
 * away when it is done.
 */
import { useState } from 'react';
import { Field } from '@/design/controls/Field';
import { Text } from '@/design/Text';
import { PopUp, PopUpAnswers } from './PopUp';
import { useOwnWords } from './useOwnWords';

interface FriendCodePromptProps {
  busy: boolean;
  error: string | null;
  onSend(code: string): void;
  onClose(): void;
}

export function FriendCodePrompt({ busy, error, onSend, onClose }: FriendCodePromptProps) {
  const words = useOwnWords();
  const [typed, setTyped] = useState('');
  // The keyboard's submit key and the Send button both use this trimmed value, and neither sends
  // an empty one. Typing " AB-12 " sends "AB-12", while blanks alone leave the button disabled.
  // The field itself keeps what was typed.
  const code = typed.trim();
  const title = words('Friend code required', 'مطلوب كود الصداقة');
  return (
    <PopUp label={title} onClose={onClose}>
      <Text role="heading" size={17} weight="semibold" tone="fg">
        {title}
      </Text>
      <Text size={14} tone="quiet">
        {words(
          "Enter this public figure's friend code to send a friend request.",
          'أدخل كود الصداقة الخاص بهذه الشخصية العامة لإرسال طلب صداقة.',
        )}
      </Text>
      <Field
        aria-label={title}
        placeholder="ZEMB-XXXX-XXXX"
        autoCapitalize="characters"
        autoCorrect={false}
        maxLength={40}
        value={typed}
        onChangeText={setTyped}
        onSubmitEditing={() => code && onSend(code)}
      />
      <PopUpAnswers
        error={error}
        no={{ label: words('Cancel', 'إلغاء'), onPress: onClose }}
        yes={{ label: words('Send', 'إرسال'), disabled: busy || !code, onPress: () => onSend(code) }}
      />
    </PopUp>
  );
}
