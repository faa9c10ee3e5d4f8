import { useCopy } from '@/design/copy';
import { Text } from '@/design/Text';

/** The way on for whoever is asked for a Message PIN and no longer knows it. */
export function ForgottenPin() {
  const { copy } = useCopy();
  return (
    <Text size={13} tone="quiet">
      {copy(
        'Forgot it? Ten wrong tries delete the backup, and you can set a new PIN. Your older messages stay on devices that are already unlocked.',
        'نسيته؟ عشر محاولات خاطئة تحذف النسخة، وبعدها تقدر تعيّن رمز جديد. رسائلك القديمة تبقى على الأجهزة المفتوحة من قبل.',
      )}
    </Text>
  );
}
