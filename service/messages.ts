/*
 * Holds the sentences that the service answers with when it turns a request down, one entry for
 * each situation and in it one text for each locale. It is data only: a handler passes a key, as
 * in refuse(404, 'notFound', …), and never the words themselves. The sentences are complete as
 * they stand, with no placeholders to fill. The closing `as const satisfies` checks them against
 * LocaleCode, so an entry that lacks a locale does not compile. Limits quoted in a sentence, such
 * as the 8 to 64 characters in weakPassword, are plain text and do not follow the code that checks
 * them.
 */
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
  usernameTaken: {
    'zh-HK': '此用戶名稱已被使用，請換一個。',
    'zh-CN': '此用户名已被使用，请换一个。',
    'en-US': 'This username is already taken. Choose another one.',
    ar: 'اسم المستخدم هذا محجوز. اختر اسمًا آخر.',
  },
  weakPassword: {
    'zh-HK': '密碼須為 8 至 64 個字元，並包含字母和數字。',
    'zh-CN': '密码须为 8 至 64 个字符，并包含字母和数字。',
    'en-US': 'Password must be 8–64 characters and include letters and numbers.',
    ar: 'يجب أن تتكون كلمة المرور من 8 إلى 64 حرفًا وأن تضم حروفًا وأرقامًا.',
  },
  tooFrequent: {
    'zh-HK': '操作過於頻繁，請稍後再試。',
    'zh-CN': '操作过于频繁，请稍后重试。',
    'en-US': 'Too many attempts. Please wait a moment.',
    ar: 'محاولات كثيرة. انتظر قليلًا ثم حاول مجددًا.',
  },
  emailDisabled: {
    'zh-HK': '暫時無法發送電郵，請稍後再試。',
    'zh-CN': '暂时无法发送邮件，请稍后重试。',
    'en-US': 'Email is not available right now. Please try again later.',
    ar: 'إرسال البريد الإلكتروني غير متاح الآن. حاول لاحقًا.',
  },
  codeGone: {
    'zh-HK': '這次驗證已失效，請重新填寫資料。',
    'zh-CN': '本次验证已失效，请重新填写信息。',
    'en-US': 'This verification is no longer valid. Please fill in the form again.',
    ar: 'لم يعد هذا التحقق صالحًا. املأ النموذج من جديد.',
  },
  codeExpired: {
    'zh-HK': '驗證已過期，請重新獲取驗證碼。',
    'zh-CN': '验证已过期，请重新获取验证码。',
    'en-US': 'The verification has expired. Get a new code.',
    ar: 'انتهت صلاحية التحقق. اطلب رمزًا جديدًا.',
  },
  codeLocked: {
    'zh-HK': '錯誤次數過多，此驗證碼已失效。',
    'zh-CN': '错误次数过多，此验证码已失效。',
    'en-US': 'Too many incorrect attempts. This code is no longer valid.',
    ar: 'محاولات خاطئة كثيرة. لم يعد هذا الرمز صالحًا.',
  },
  codeWrong: {
    'zh-HK': '驗證碼不正確。',
    'zh-CN': '验证码不正确。',
    'en-US': 'The code is incorrect.',
    ar: 'الرمز غير صحيح.',
  },
  aiConsentOutdated: {
    'zh-HK': 'AI 處理須知已更新，請先更新應用程式。',
    'zh-CN': 'AI 处理须知已更新，请先更新应用。',
    'en-US': 'The AI processing notice was updated. Update the app first.',
    ar: 'تم تحديث إشعار المعالجة بالذكاء الاصطناعي. حدّث التطبيق أولًا.',
  },
  socialRefused: {
    'zh-HK': '無法確認此帳戶的身分，請再試一次。',
    'zh-CN': '无法确认此账号的身份，请重试。',
    'en-US': 'We could not confirm this account. Please try again.',
    ar: 'تعذّر التحقق من هذا الحساب. حاول مرة أخرى.',
  },
  storeInUse: {
    'zh-HK': '此門店仍有顯示屏或內容，暫時無法刪除。',
    'zh-CN': '此门店仍有显示屏或内容，暂时无法删除。',
    'en-US': 'This store still has displays or content, so it can’t be deleted yet.',
    ar: 'لا يزال في هذا المتجر شاشات أو محتوى، لذا لا يمكن حذفه بعد.',
  },
  fileTooLarge: {
    'zh-HK': '檔案太大，請選擇較小的檔案。',
    'zh-CN': '文件太大，请选择较小的文件。',
    'en-US': 'This file is too large. Choose a smaller one.',
    ar: 'الملف كبير جدًا. اختر ملفًا أصغر.',
  },
  fileTypeRefused: {
    'zh-HK': '不支援此檔案格式。',
    'zh-CN': '不支持此文件格式。',
    'en-US': 'This file type is not supported.',
    ar: 'نوع الملف هذا غير مدعوم.',
  },
  aiConsentRequired: {
    'zh-HK': '使用 AI 功能前，請先同意 AI 處理須知。',
    'zh-CN': '使用 AI 功能前，请先同意 AI 处理须知。',
    'en-US': 'Agree to the AI processing notice before using AI features.',
    ar: 'وافق على إشعار المعالجة بالذكاء الاصطناعي قبل استخدام ميزاته.',
  },
  planRefused: {
    'zh-HK': '你目前的方案無法進行這次生成。',
    'zh-CN': '你当前的套餐无法进行本次生成。',
    'en-US': 'Your plan does not allow this generation.',
    ar: 'خطتك الحالية لا تسمح بهذا الإنشاء.',
  },
  priceChanged: {
    'zh-HK': '部分產品價格已更新，請先核對。',
    'zh-CN': '部分产品价格已更新，请先核对。',
    'en-US': 'Some product prices have changed. Check them first.',
    ar: 'تغيّرت أسعار بعض المنتجات. راجعها أولًا.',
  },
  productUnavailable: {
    'zh-HK': '部分產品已下架或刪除。',
    'zh-CN': '部分产品已下架或删除。',
    'en-US': 'Some products are no longer available.',
    ar: 'بعض المنتجات لم تعد متاحة.',
  },
  displayTaken: {
    'zh-HK': '此顯示屏已綁定至其他帳戶。',
    'zh-CN': '此显示屏已绑定到其他账号。',
    'en-US': 'This device is already bound to another account.',
    ar: 'هذا الجهاز مرتبط بالفعل بحساب آخر.',
  },
  bindingInvalid: {
    'zh-HK': '請檢查裝置名稱和位置。',
    'zh-CN': '请检查设备名称和位置。',
    'en-US': 'Check the device name and location.',
    ar: 'راجع اسم الجهاز ومكانه.',
  },
  noDeviceSlot: {
    'zh-HK': '你的裝置名額已用完。',
    'zh-CN': '你的设备名额已用完。',
    'en-US': 'You have used all your device slots.',
    ar: 'لقد استخدمت كل أماكن الأجهزة المتاحة لك.',
  },
} as const satisfies Record<string, Record<LocaleCode, string>>

/**
 * Follows from the object itself, so a new entry is a valid key at once, and removing or renaming
 * one breaks the typed uses of the old key at compile time. This depends on `satisfies` above: it
 * checks the shape but keeps the exact property names. If `messages` were annotated as
 * Record<string, …> instead, this type would accept any string, and a slip such as 'notfound'
 * would compile and find no text when it runs.
 */
export type MessageKey = keyof typeof messages
