import type { FeedbackSubmission } from '@/support/api'
import { DAY } from '../core/time'
import type { Feedback } from '../support/records'
import { MEI } from './stores'

type Given = Pick<FeedbackSubmission, 'content'> &
  Partial<FeedbackSubmission> &
  Partial<Pick<Feedback, 'isResolved' | 'isRemoved' | 'reply'>> & { daysOld: number }

const LONG = `The price on the poster is cut off when the name of the dish takes two lines. I tried it with these:

Braised beef brisket with radish in clear broth
Wonton noodles with shrimp roe and yellow chives

Shorter names are fine, and so is the same template in landscape.`

/** The newest first. */
const meiFeedback: readonly Given[] = [
  { daysOld: 16, category: 'content', templateKey: 'image--festive', content: LONG },
  {
    daysOld: 29,
    category: 'billing',
    isResolved: true,
    content: '我上月重複付了款，請退回其中一筆。',
    reply: '你好，我們已找到兩筆付款，其中一筆會在三日內退回你的帳戶，你的計劃維持有效。',
  },
  {
    daysOld: 41,
    category: 'ai_report',
    reportReason: 'misleading',
    reportSubject: 'ad:101',
    content: 'The dish in the picture is not one that we sell.',
  },
  { daysOld: 55, category: 'ai_report', reportReason: 'infringement', content: '' },
  { daysOld: 63, category: 'feature', content: '希望可以一次過更改所有裝置的音量。', isResolved: true },
  { daysOld: 78, category: 'usage', content: 'The display at the entrance stays dark in the morning.' },
  { daysOld: 90, category: 'usage', content: '掃描裝置上的 QR code 沒有反應。', isResolved: true },
  { daysOld: 104, category: 'other', content: 'Can I move a display to my second shop?', isResolved: true },
  { daysOld: 117, category: 'feature', content: '想在海報上加入外賣平台的標誌。' },
  { daysOld: 126, category: 'content', content: '生成的叉燒看起來像火腿。', isResolved: true },
  ...[
    '如何把影片改成直向？',
    '午市和晚市的餐牌可以自動切換嗎？',
    'The app asked me to sign in twice today.',
    '廣告播完後畫面停留太久。',
    '想把字體調大一點。',
    'How do I add a colleague?',
    '上載相片時出現錯誤。',
    '裝置顯示離線，但店內網絡正常。',
    'Please add Thai to the languages.',
    '星期日的特價沒有播出。',
    '想匯出播放記錄。',
    '餐牌上的價錢如何一次更新？',
  ].map((content, index) => ({ daysOld: 140 + index * 13, content, isResolved: true })),
  { daysOld: 320, content: '', isResolved: true, isRemoved: true },
]

/** Mei has written to support for a year. What is older than that was removed. */
export function seedFeedback(start: number): Feedback[] {
  return meiFeedback.map(({ daysOld, isResolved, isRemoved, reply, ...said }, index) => ({
    id: 600 - index * 3,
    accountId: MEI,
    createdAt: start - daysOld * DAY,
    isResolved,
    isRemoved,
    reply,
    submission: {
      requestId: `seeded-${index}`,
      category: 'usage',
      page: '/settings/help',
      appVersion: '1.11.0',
      platform: 'app',
      locale: 'zh-HK',
      ...said,
    },
  }))
}
