import { NotBuiltYet } from '@/core/NotBuiltYet';

export default function SignupRoute() {
  return <NotBuiltYet title={['Sign up', 'إنشاء حساب']} />;
}
