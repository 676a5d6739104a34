import type { Hono } from 'hono'
import { done, type ServiceEnv } from '../core/answers'
import { matching } from '../core/checks'
import { idText, readQuery } from '../core/query'

const NOTES = {
  'zh-HK': ['排期頁載入更快', '修正部分裝置的顯示問題'],
  'zh-CN': ['排期页加载更快', '修复部分设备的显示问题'],
  'en-US': ['The schedule opens faster', 'Fixes for some displays'],
  ar: ['صفحة المواعيد تفتح أسرع', 'إصلاحات لبعض الأجهزة'],
}

/** The channel of the app as everybody has it; the service keeps no other. */
const RELEASES = '0'

/** What the app asks about itself and its makers, before anybody signs in. */
export function openAppInfoRoutes(api: Hono<ServiceEnv>): void {
  api.get('/app/update', (c) => {
    const { channel, versionCode } = readQuery<{ channel: string; versionCode: string }>(c, {
      channel: matching(/^\d+$/),
      versionCode: idText,
    })
    const offer = channel === RELEASES ? c.get('world').features.appUpdate : 'none'
    if (offer === 'none') return done(c, { hasUpdate: false, force: false, latest: null })
    const latest = {
      releaseId: 12,
      versionCode: Number(versionCode) + 100,
      versionName: '1.13.0',
      notes: NOTES,
      size: 18_400_000,
      sha256: 'ab'.repeat(32),
      packageName: 'com.example.sovella',
      downloadUrl: 'https://downloads.example.com/sovella-1.13.0.apk',
    }
    return done(c, { hasUpdate: true, force: offer === 'required', latest })
  })

  api.get('/support/contacts', (c) =>
    done(c, {
      whatsapp: '+85255550100',
      wechat: 'sovella_hk',
      phone: '+852 2555 0100',
      email: 'help@example.com',
    }),
  )
}
