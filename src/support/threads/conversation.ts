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

/** Begins the member's thread, or finds it. */
export interface SupportOpening {
  action: 'open';
}

export type SupportAction =
  { action: 'send'; body: string } | { action: 'status'; status: SupportConversation['status'] };

export const SUPPORT = '/api/mobile/support';
export const SUPPORT_NAME = 'Zemb Support';
