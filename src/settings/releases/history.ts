/*
 * Holds the texts of the release notes as plain data, one entry for each version with its day and
 * its lines by language. Order carries meaning: new entries go on top, and the array is to be read
 * from the front rather than sorted. Neither field restores it by a plain text sort, since three
 * entries share the day 2026-11-18 and, compared as text, '1.10.0' comes before '1.9.4'. Entries
 * before 1.12.0 have no Arabic, so whoever shows them needs another language for Arabic readers;
 * the component's test expects the English lines there.
 */
import type { ReleaseNotes } from '@/app-update/release'

/**
 * Describes one entry of the list. The days are written as YYYY-MM-DD, which JavaScript's Date
 * reads as midnight UTC: shown in Los Angeles time, '2026-11-17' would turn into November 16.
 * Whoever formats a day must therefore keep to UTC or take the parts of the text, so that the day
 * does not shift with the phone's time zone.
 */
interface Release {
  /**
   * Three numbers joined by dots, each to be compared as a number: 1.10.0 is newer than 1.9.4
   * although '1' sorts before '9'. No two entries share a version, whereas several share a day, so
   * this is the field that tells entries apart.
   */
  version: string
  /** A day of the calendar, the same in every time zone. */
  date: string
  /**
   * Lists of lines keyed by locale code. Within one entry the languages carry the same number of
   * lines, for example five each for 1.10.0 and one each for 1.9.4, so a change to one line is due
   * in the others too. English and both Chinese texts are present in every entry; 'ar' is there in
   * 1.12.0 alone, and the type has to leave it optional for the older entries to compile.
   */
  notes: ReleaseNotes
}

/** Newest first. A release adds itself at the top, in Arabic from 1.12.0 on. */
export const RELEASE_NOTES: readonly Release[] = [
  {
    version: '1.12.0',
    date: '2026-11-27',
    notes: {
      'en-US': [
        'Sovella now speaks Arabic, laid out from right to left. It can follow your phone’s language, and Arabic letters show without a connection too.',
        'Nine Middle East currencies, three of them with three decimals, and nine Middle East and North Africa time zones. Dates keep the Gregorian calendar and Western digits.',
        'AI creation writes Arabic and can be set to a regional market. The canvas editor wraps Arabic lines better.',
        'Templates are ranked for your region. Choose Hong Kong, mainland China, the Arab region, North America or Europe, and find the first Arabic templates.',
      ],
      'zh-HK': [
        '新增阿拉伯文介面，版面由右至左排列；可跟隨手機的語言，離線時亦能正常顯示阿拉伯文字。',
        '新增九種中東貨幣（其中三種有三位小數），以及九個中東及北非時區；日期採用公曆和西式數字。',
        'AI 創作可輸出阿拉伯文，並可選擇地區市場；畫布編輯器的阿拉伯文換行更自然。',
        '範本按地區排序，可選擇香港、中國內地、阿拉伯地區、北美或歐洲；首批阿拉伯文範本亦已推出。',
      ],
      'zh-CN': [
        '新增阿拉伯语界面，版面从右到左排列；可跟随手机语言，离线时也能正常显示阿拉伯文字。',
        '新增九种中东货币（其中三种有三位小数）和九个中东及北非时区；日期使用公历和西式数字。',
        'AI 创作可输出阿拉伯语，并可选择地区市场；画布编辑器的阿拉伯语换行更自然。',
        '模板按地区排序，可选择香港、中国内地、阿拉伯地区、北美或欧洲；首批阿拉伯语模板也已上线。',
      ],
      ar: [
        'أصبح Sovella متاحًا بالعربية بتخطيط من اليمين إلى اليسار. يمكنه اتباع لغة هاتفك، وتظهر الحروف العربية حتى دون اتصال.',
        'تسع عملات من الشرق الأوسط، ثلاث منها بثلاث خانات عشرية، وتسع مناطق زمنية في الشرق الأوسط وشمال أفريقيا. تظهر التواريخ بالتقويم الميلادي والأرقام الغربية.',
        'يكتب الذكاء الاصطناعي بالعربية ويمكن توجيهه إلى سوق إقليمية، وتحسّن توزيع الأسطر العربية في محرر اللوحة.',
        'تُرتَّب القوالب حسب منطقتك: هونغ كونغ أو البر الصيني أو المنطقة العربية أو أمريكا الشمالية أو أوروبا، مع أول القوالب العربية.',
      ],
    },
  },
  {
    version: '1.11.0',
    date: '2026-11-26',
    notes: {
      'en-US': [
        'AI creation makes one to four images at once. You can leave the chat while it works, and your conversations follow you to other devices.',
        'In the canvas, reorder layers and replace the background in one tap, with its own fit and opacity.',
        'Template covers load faster, and editable templates show the right badge and lead back to where you came from.',
        'Reports start from one place in Settings, and you can follow your feedback there. Sign-in names are checked more strictly.',
      ],
      'zh-HK': [
        'AI 創作可一次生成一至四張圖片；生成期間可離開對話，換了手機或電腦亦可看到對話記錄。',
        '畫布可調整圖層次序，並可一按更換背景，自選填滿方式和透明度。',
        '範本封面載入更快；修正了可編輯範本的標籤和返回路徑。',
        '舉報統一在「設定」進行，亦可跟進意見的處理進度；登入名稱的檢查更嚴格。',
      ],
      'zh-CN': [
        'AI 创作可一次生成一到四张图片；生成期间可离开对话，换手机或电脑后也能看到对话记录。',
        '画布可调整图层顺序，并可一键更换背景，自选填充方式和透明度。',
        '模板封面加载更快；修复了可编辑模板的标签和返回路径。',
        '举报统一在“设置”中进行，还可跟进反馈的处理进度；登录名的检查更严格。',
      ],
    },
  },
  {
    version: '1.10.0',
    date: '2026-11-25',
    notes: {
      'en-US': [
        'Sign in with Google, Apple or Facebook, link them to your account and set a password for it.',
        'One canvas editor for every design, and free editable templates whose layout adapts.',
        'Images, videos and AI copy suggestions now draw on one balance of points.',
        'AI creation runs more smoothly, unfinished tasks are picked up again, and search understands several words.',
        'The Terms of Service and Privacy Policy are now version HK 1.2, and uploads are more reliable.',
      ],
      'zh-HK': [
        '可使用 Google、Apple 或 Facebook 登入、連結至帳戶，並為帳戶設定密碼。',
        '所有設計共用同一個畫布編輯器；新增免費的可編輯範本，版面會自動調整。',
        '圖片、影片和 AI 文案建議共用同一點數結餘。',
        'AI 創作更流暢，未完成的任務可以繼續；搜尋支援多個關鍵字。',
        '服務條款及私隱政策更新至 HK 1.2；上載更穩定。',
      ],
      'zh-CN': [
        '可使用 Google、Apple 或 Facebook 登录、关联到账号，并为账号设置密码。',
        '所有设计共用同一个画布编辑器；新增免费的可编辑模板，版面会自动调整。',
        '图片、视频和 AI 文案建议共用同一点数余额。',
        'AI 创作更流畅，未完成的任务可以继续；搜索支持多个关键词。',
        '服务条款和隐私政策更新至 HK 1.2；上传更稳定。',
      ],
    },
  },
  {
    version: '1.9.4',
    date: '2026-11-18',
    notes: {
      'en-US': ['Setting up Wi-Fi on a display stick over Bluetooth is steadier.'],
      'zh-HK': ['用藍牙為播放棒設定 Wi-Fi 更穩定。'],
      'zh-CN': ['播放棒的蓝牙配网更稳定。'],
    },
  },
  {
    version: '1.9.3',
    date: '2026-11-18',
    notes: {
      'en-US': [
        'The membership card and your profile have a new light-blue look.',
        'Ads made from templates take product prices from your catalog, and you choose which ones show.',
        'Devices that are offline can be unbound.',
      ],
      'zh-HK': [
        '會員卡和個人資料區換上淺藍色新設計。',
        '範本廣告會採用商品目錄中的價錢，並可選擇顯示哪些價錢。',
        '離線裝置亦可解除綁定。',
      ],
      'zh-CN': [
        '会员卡和个人资料区换上浅蓝色新设计。',
        '模板广告会采用商品目录中的价格，并可选择显示哪些价格。',
        '离线设备也可以解绑。',
      ],
    },
  },
  {
    version: '1.9.2',
    date: '2026-11-18',
    notes: {
      'en-US': [
        'A welcome guide of three pages greets you at the first start, and you can skip it.',
        'If you are signed out, the app opens the sign-in page instead of the guide.',
      ],
      'zh-HK': ['首次啟動時會顯示三頁歡迎指南，可隨時略過。', '登出後再開啟應用程式，會直接進入登入頁。'],
      'zh-CN': ['首次启动时会显示三页欢迎指南，可随时跳过。', '退出登录后再打开应用，会直接进入登录页。'],
    },
  },
  {
    version: '1.9.1',
    date: '2026-11-17',
    notes: {
      'en-US': ['Release notes begin with this version. Earlier ones are not shown.'],
      'zh-HK': ['版本說明由此版本開始，不會顯示較早版本的內容。'],
      'zh-CN': ['版本说明从此版本开始，更早版本的内容不再显示。'],
    },
  },
]
