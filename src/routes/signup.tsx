export { SignupScreen as default } from '@/core/signUp/SignupScreen';
