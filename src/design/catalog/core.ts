/*
 * Lists the texts of signing in and signing up, in alphabetical order of the English, each with
 * its Arabic and the views that show it.
 */
import type { CopyLine } from './entries';

/**
 * A text used by two views stays one line and names both, as "Please wait…" does. The age of 21 is
 * written into two of the texts, in both languages, so a different age means changing four strings
 * here, and the new English gives both texts new keys.
 */
export const core: readonly CopyLine[] = [
  ['Already have a Zemb account?', 'عندك حساب في زمب؟', 'core/signIn/SignInScreen'],
  ['Already have an account? Sign in', 'عندك حساب؟ سجّل دخولك', 'core/signUp/SignupScreen'],
  ['Be closer with the ones you love', 'خلّك أقرب للي تحبهم', 'core/signIn/SignInScreen'],
  ['Birthday · 21 or older', 'تاريخ الميلاد · ٢١ أو أكثر', 'core/signUp/SignupScreen'],
  ['Create account', 'إنشاء حساب', 'core/signUp/SignupScreen'],
  ['Female', 'أنثى', 'core/signUp/GenderChips'],
  ['Gender (private)', 'الجنس (خاص)', 'core/signUp/SignupScreen'],
  [
    'I agree to the Terms of Use and Privacy Policy.',
    'أوافق على شروط الاستخدام وسياسة الخصوصية.',
    'core/signUp/SignupScreen',
  ],
  ['Log in', 'تسجيل الدخول', 'core/signIn/SignInScreen'],
  ['Male', 'ذكر', 'core/signUp/GenderChips'],
  ['Please wait…', 'لحظة من فضلك…', 'core/signIn/SignInScreen', 'core/signUp/SignupScreen'],
  ['Read privacy policy', 'قراءة سياسة الخصوصية', 'core/signUp/SignupScreen'],
  ['Read terms', 'قراءة الشروط', 'core/signUp/SignupScreen'],
  ['Resend code', 'إعادة إرسال الرمز', 'core/signUp/SignupScreen'],
  ['Send code', 'إرسال الرمز', 'core/signIn/SignInScreen'],
  ['Send reset link', 'إرسال رابط التعيين', 'core/signIn/SignInScreen'],
  ['Sign up', 'إنشاء حساب جديد', 'core/signIn/SignInScreen'],
  ['Verify', 'تحقّق', 'core/signIn/SignInScreen'],
  ['Zemb is for people aged 21 and over.', 'زمب للي أعمارهم ٢١ وفوق.', 'core/signUp/SignupScreen'],
];
