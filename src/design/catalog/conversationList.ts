/*
 * Lists the texts for unlocking history and starting conversations, with their Arabic and views.
 */
import type { CopyLine } from './entries';

export const conversationList: readonly CopyLine[] = [
  ['Unlock history', 'افتح السجل', 'messages/pin/UnlockHistory'],
  ['Create group', 'أنشئ مجموعة', 'messages/list/NewChatSheet'],
  ['Open conversation', 'افتح المحادثة', 'messages/list/NewChatSheet'],
];
