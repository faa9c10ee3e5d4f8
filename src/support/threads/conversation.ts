export interface SupportMessage {
  id: string;
  /** Empty stands for the support itself. */
  senderName: string;
  body: string;
}

export interface SupportConversation {
  messages: SupportMessage[];
  isStaffView: boolean;
  status: 'open' | 'resolved';
}

export type SupportAction =
  | { action: 'open' }
  | { action: 'send'; body: string }
  | { action: 'status'; status: SupportConversation['status'] };

export const SUPPORT = '/api/mobile/support';
export const SUPPORT_NAME = 'Zemb Support';
