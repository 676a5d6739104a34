/*
 * Supplies the title and content of each kind of notice in each locale. The `notice` function in
 * events.ts picks an entry by its key and the caller's locale, fills the placeholders line by line
 * and trims the content. Its replace changes only the first match, so a placeholder may stand once
 * in a title and once in a content. "{reason}" is used by reviewRejected alone, and in
 * feedbackReplied "{name}" is filled with the words of the feedback itself. A placeholder other
 * than these two would reach the merchant unfilled.
 */
import type { LocaleCode } from '@/core/messages/catalog'

/**
 * The order matters, because the reader takes the title from place 0 and the content from place 1.
 * As a tuple of fixed length it makes an entry without content, or with a third line, fail to
 * compile; the labels are only for the reader.
 */
type Words = readonly [title: string, content: string]

/** "{name}" is what the notice is about, "{reason}" why it came. */
export const noticeTexts = {
  adDone: {
    'zh-HK': ['「{name}」已生成', '先看看效果，再發佈到裝置。'],
    'zh-CN': ['“{name}”已生成', '先看看效果，再发布到设备。'],
    'en-US': ['“{name}” is ready', 'Take a look, then publish it to a device.'],
    ar: ['تم إنشاء «{name}»', 'ألقِ نظرة عليه، ثم انشره على أحد الأجهزة.'],
  },
  adFailed: {
    'zh-HK': ['未能生成「{name}」', '已輸入的內容會保留，你可以再試一次。'],
    'zh-CN': ['“{name}”生成失败', '已填写的内容会保留，您可以重试。'],
    'en-US': ['“{name}” could not be generated', 'What you entered is kept. You can try again.'],
    ar: ['تعذّر إنشاء «{name}»', 'ما أدخلته محفوظ. يمكنك المحاولة مجددًا.'],
  },
  reviewTakesLonger: {
    'zh-HK': ['「{name}」正由專人審核', '這需要較長時間，有結果後會通知你。'],
    'zh-CN': ['“{name}”正在人工审核', '这需要较长时间，有结果后会通知您。'],
    'en-US': ['“{name}” is being reviewed by our team', 'This takes longer. We will tell you the result.'],
    ar: ['يراجع فريقنا «{name}»', 'يستغرق ذلك وقتًا أطول، وسنخبرك بالنتيجة.'],
  },
  reviewApproved: {
    'zh-HK': ['「{name}」已通過內容審核', '裝置會按排期播放。'],
    'zh-CN': ['“{name}”已通过内容审核', '设备会按排期播放。'],
    'en-US': ['“{name}” passed the content review', 'Your devices play it as scheduled.'],
    ar: ['اجتاز «{name}» مراجعة المحتوى', 'ستعرضه أجهزتك في موعده.'],
  },
  reviewRejected: {
    'zh-HK': ['「{name}」未通過內容審核', '{reason}\n\n你可以更換廣告，或提出申訴。'],
    'zh-CN': ['“{name}”未通过内容审核', '{reason}\n\n您可以更换广告，或提出申诉。'],
    'en-US': ['“{name}” did not pass the content review', '{reason}\n\nYou can change the ad or appeal.'],
    ar: ['لم يجتز «{name}» مراجعة المحتوى', '{reason}\n\nيمكنك استبدال الإعلان أو تقديم اعتراض.'],
  },
  displayOffline: {
    'zh-HK': ['「{name}」已離線', '請檢查裝置的電源和 Wi-Fi。'],
    'zh-CN': ['“{name}”已离线', '请检查设备的电源和 Wi-Fi。'],
    'en-US': ['“{name}” is offline', 'Check its power and Wi-Fi.'],
    ar: ['الجهاز «{name}» غير متصل', 'تحقق من الكهرباء واتصال Wi-Fi.'],
  },
  feedbackReplied: {
    'zh-HK': ['我們已回覆你的意見', '「{name}」'],
    'zh-CN': ['我们已回复您的反馈', '“{name}”'],
    'en-US': ['We replied to your feedback', '“{name}”'],
    ar: ['رددنا على ملاحظاتك', '«{name}»'],
  },
  reportReplied: {
    'zh-HK': ['我們已回覆你的舉報', '你可以在「我的意見」查看回覆。'],
    'zh-CN': ['我们已回复您的举报', '您可以在“我的反馈”查看回复。'],
    'en-US': ['We replied to your report', 'You can read the reply in “My feedback”.'],
    ar: ['رددنا على بلاغك', 'يمكنك قراءة الرد في «ملاحظاتي».'],
  },
  planStarted: {
    'zh-HK': ['你的計劃已生效', '你可以隨時查看用量和到期日。'],
    'zh-CN': ['您的套餐已生效', '您可以随时查看用量和到期日。'],
    'en-US': ['Your plan is active', 'You can check your usage and its end date at any time.'],
    ar: ['باقتك مفعّلة', 'يمكنك الاطلاع على استخدامك وتاريخ انتهائها في أي وقت.'],
  },
  planEnded: {
    'zh-HK': ['你的計劃已到期', '續訂後可繼續生成廣告。'],
    'zh-CN': ['您的套餐已到期', '续订后可继续生成广告。'],
    'en-US': ['Your plan has expired', 'Renew it to go on generating ads.'],
    ar: ['انتهت باقتك', 'جدّدها لمواصلة إنشاء الإعلانات.'],
  },
} as const satisfies Record<string, Record<LocaleCode, Words>>
