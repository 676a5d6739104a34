import type { LocaleCode } from '@/core/messages/catalog'

/** What the service says to a merchant, in the language of the request. */
export const messages = {
  invalidRequest: {
    'zh-HK': '資料不完整或格式不正確，請檢查後再試。',
    'zh-CN': '信息不完整或格式不正确，请检查后重试。',
    'en-US': 'Some details are missing or not valid. Check them and try again.',
    ar: 'بعض البيانات ناقصة أو غير صحيحة. راجعها ثم حاول مرة أخرى.',
  },
  notFound: {
    'zh-HK': '找不到這項內容，可能已被刪除。',
    'zh-CN': '找不到该内容，可能已被删除。',
    'en-US': 'This item could not be found. It may have been deleted.',
    ar: 'تعذّر العثور على هذا العنصر، وربما حُذف.',
  },
  serviceFailed: {
    'zh-HK': '服務暫時出現問題，請稍後再試。',
    'zh-CN': '服务暂时出现问题，请稍后重试。',
    'en-US': 'Something went wrong on our side. Please try again later.',
    ar: 'حدث خطأ في الخدمة. حاول مرة أخرى لاحقًا.',
  },
  sessionExpired: {
    'zh-HK': '登入已過期，請重新登入。',
    'zh-CN': '登录已过期，请重新登录。',
    'en-US': 'Your session has expired. Please log in again.',
    ar: 'انتهت جلستك. سجّل الدخول مرة أخرى.',
  },
  signedInElsewhere: {
    'zh-HK': '此帳戶已在另一部裝置登入。',
    'zh-CN': '此账号已在另一台设备登录。',
    'en-US': 'This account signed in on another device.',
    ar: 'تم تسجيل الدخول إلى هذا الحساب من جهاز آخر.',
  },
  wrongPassword: {
    'zh-HK': '用戶名稱、電郵或密碼不正確。',
    'zh-CN': '用户名、邮箱或密码不正确。',
    'en-US': 'The username, email or password is incorrect.',
    ar: 'اسم المستخدم أو البريد الإلكتروني أو كلمة المرور غير صحيحة.',
  },
  profileConflict: {
    'zh-HK': '個人資料已在其他地方更新，請載入最新版本。',
    'zh-CN': '个人资料已在其他地方更新，请加载最新版本。',
    'en-US': 'Your profile was changed somewhere else. Load the latest version.',
    ar: 'تم تعديل ملفك الشخصي من مكان آخر. حمّل أحدث نسخة.',
  },
  emailTaken: {
    'zh-HK': '此電郵地址已被其他帳戶使用。',
    'zh-CN': '此邮箱已被其他账号使用。',
    'en-US': 'Another account already uses this email address.',
    ar: 'عنوان البريد الإلكتروني هذا مستخدم في حساب آخر.',
  },
} as const satisfies Record<string, Record<LocaleCode, string>>

export type MessageKey = keyof typeof messages
