export { SignInScreen as default } from '@/core/signIn/SignInScreen';
