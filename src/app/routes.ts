/*
 * Builds the one list of records that the router matches addresses against. Pages come with a
 * loader, so their code is fetched when they are entered, and their meta says who may see them and
 * how they are framed. Addresses of earlier releases become redirects: the matched parameters are
 * encoded, a small function turns them and the old query into a new location, and the router then
 * resolves that one instead. Where two patterns fit an address, vue-router prefers the more
 * specific one, so the order of the list does not decide between a fixed word and a parameter.
 */
import type { RouteLocation, RouteLocationRaw, RouteRecordRaw } from 'vue-router'
import { openLegalDoc } from '@/consents/legal/openLegalDoc'
import { contextQuery } from '@/core/navigation/contextQuery'

/**
 * Adds to the library's own interface. The fields are optional, so a page without meta is still
 * valid.
 */
declare module 'vue-router' {
  interface RouteMeta {
    /** Open to visitors who are not signed in. */
    public?: boolean
    /** Shows the tab bar with this tab lit. */
    tab?: 'home' | 'templates' | 'devices' | 'profile'
    /** Stands for one record: another one, or another merchant, starts from a clean page. */
    ofRecord?: boolean
  }
}

/**
 * A loader, not a component: importing a page at the top of the file would put its code into the
 * first download.
 */
type Page = () => Promise<object>

/**
 * Creating and editing share one page. Only the second address brings an id.
 */
const productEditor: Page = () => import('@/products/editor/ProductEditorPage.vue')

/**
 * One object shared by many records, so a change made to it for one route would reach them all.
 */
const ofRecord = { ofRecord: true }

/**
 * Names must stay unique across the whole list, since vue-router drops an earlier record when
 * another one takes its name. /devices/bind may stand before or after /devices/:id: the fixed word
 * outranks the parameter.
 */
const pages: RouteRecordRaw[] = [
  page('/login', 'login', () => import('@/account/sign-in/LoginPage.vue'), { public: true }),
  page('/welcome', 'welcome', () => import('@/account/welcome/WelcomePage.vue'), { public: true }),
  page(
    '/legal/account-deletion',
    'legalAccountDeletion',
    () => import('@/account/deletion/AccountDeletionPage.vue'),
    { public: true },
  ),
  page('/', 'home', () => import('@/home/HomePage.vue'), { tab: 'home' }),
  page('/templates', 'templates', () => import('@/templates/browse/TemplatesPage.vue'), { tab: 'templates' }),
  page('/templates/:key', 'templateDetail', () => import('@/templates/detail/TemplateDetailPage.vue')),
  page('/devices', 'devices', () => import('@/devices/DevicesPage.vue'), { tab: 'devices' }),
  page('/profile', 'profile', () => import('@/profile/ProfilePage.vue'), { tab: 'profile' }),
  page('/billing', 'billing', () => import('@/billing/plans/BillingPage.vue'), ofRecord),
  page(
    '/billing/history',
    'billingHistory',
    () => import('@/billing/history/BillingHistoryPage.vue'),
    ofRecord,
  ),
  page(
    '/billing/orders/:id',
    'billingOrder',
    () => import('@/billing/orders/BillingOrderPage.vue'),
    ofRecord,
  ),
  page('/notifications', 'notifications', () => import('@/notices/list/NotificationListPage.vue')),
  page(
    '/notifications/:id',
    'notificationDetail',
    () => import('@/notices/detail/NotificationDetailPage.vue'),
  ),
  page('/settings/profile', 'settingsProfile', () => import('@/account/profile/ProfileEditorPage.vue')),
  page('/settings/:section?', 'settings', () => import('@/settings/SettingsPage.vue')),
  page('/characters', 'characters', () => import('@/characters/library/CharacterLibraryPage.vue'), ofRecord),
  page(
    '/characters/create',
    'characterCreate',
    () => import('@/characters/create/CharacterCreatePage.vue'),
    ofRecord,
  ),
  page('/ip-studio', 'ipStudio', () => import('@/characters/studio/IpStudioPage.vue'), ofRecord),
  page('/devices/bind', 'deviceBind', () => import('@/devices/bind/BindPage.vue')),
  page('/devices/schedule', 'deviceSchedule', () => import('@/tasks/overview/SchedulePage.vue'), ofRecord),
  page(
    '/devices/schedule/batch',
    'deviceBatchTask',
    () => import('@/tasks/batch/BatchTaskPage.vue'),
    ofRecord,
  ),
  page('/devices/network', 'deviceNetwork', () => import('@/device-setup/NetworkPage.vue')),
  page(
    '/devices/updates',
    'deviceUpdates',
    () => import('@/device-care/updates/list/DeviceUpdatesPage.vue'),
    ofRecord,
  ),
  page(
    '/devices/:id/update',
    'deviceUpdate',
    () => import('@/device-care/updates/DeviceUpdatePage.vue'),
    ofRecord,
  ),
  page(
    '/devices/security',
    'deviceSecurityList',
    () => import('@/device-care/passcodes/PasscodesPage.vue'),
    ofRecord,
  ),
  page(
    '/devices/:id/security',
    'deviceSecurity',
    () => import('@/device-care/passcodes/PasscodePage.vue'),
    ofRecord,
  ),
  page('/devices/:id', 'deviceDetail', () => import('@/devices/detail/DeviceDetailPage.vue'), ofRecord),
  page(
    '/devices/:id/tasks/:scheduleId',
    'deviceTask',
    () => import('@/tasks/detail/TaskDetailPage.vue'),
    ofRecord,
  ),
  page(
    '/devices/:id/tasks/:scheduleId/media',
    'deviceTaskMedia',
    () => import('@/tasks/edit-media/TaskMediaPage.vue'),
    ofRecord,
  ),
  page(
    '/devices/:id/changes/:operationId',
    'deviceTaskChange',
    () => import('@/tasks/changes/TaskChangePage.vue'),
    ofRecord,
  ),
  page('/devices/:id/new-task', 'deviceNewTask', () => import('@/tasks/new-task/NewTaskPage.vue'), ofRecord),
  page(
    '/publish-reviews/:id',
    'publishReview',
    () => import('@/tasks/reviews/PublishReviewPage.vue'),
    ofRecord,
  ),
  page(
    '/stores/:id/manage',
    'storeManage',
    () => import('@/devices/store-page/StoreManagePage.vue'),
    ofRecord,
  ),
  page('/products', 'products', () => import('@/products/catalog/ProductListPage.vue'), {
    tab: 'profile',
  }),
  page('/product/create', 'productCreate', productEditor),
  page('/product/:id', 'productDetail', productEditor),
  page('/create', 'creationEntry', () => import('@/creation/CreationEntryPage.vue')),
  page('/create/upload', 'creationUpload', () => import('@/creation/upload/CreationUploadPage.vue')),
  page('/create/ai', 'creationAI', () => import('@/chat/CreatorChatPage.vue')),
  page('/create/template', 'creationTemplate', () => import('@/creation/template/TemplateCreationPage.vue')),
  page('/create/canvas', 'creationCanvas', () => import('@/canvas/editor/CanvasPage.vue')),
  page('/ad/trash', 'adTrash', () => import('@/ads/trash/AdTrashPage.vue')),
  page('/ad/:id', 'adDetail', () => import('@/ads/detail/AdDetailPage.vue'), ofRecord),
  page('/ad/:id/versions', 'adVersions', () => import('@/ads/versions/AdVersionsPage.vue'), ofRecord),
  page('/ad/:id/info', 'adInfo', () => import('@/ads/info/AdInfoPage.vue'), ofRecord),
]

/** Opens its document outside the page and never shows one of its own. */
const legalDocument: RouteRecordRaw = {
  path: '/legal/:doc(terms|privacy)',
  name: 'legal',
  meta: { public: true },
  component: { render: () => null },
  // Returning false cancels the navigation, so the page before stays. At the very start there is
  // none: the router's initial location has no matched records, and the second argument is true.
  beforeEnter: (to, from) => {
    openLegalDoc(to.params.doc === 'terms' ? 'terms' : 'privacy', from.matched.length === 0)
    return false
  },
}

/** Addresses of earlier releases, still found in bookmarks, notices and messages. */
const earlierAddresses: RouteRecordRaw[] = [
  { path: '/stores', name: 'stores', redirect: '/profile?tab=stores' },
  { path: '/store/create', name: 'storeCreate', redirect: '/devices?newStore=1' },
  redirect(
    '/store/:id',
    ({ id }) => ({ path: `/stores/${id}/manage`, query: { tab: 'info' } }),
    'storeDetail',
  ),
  redirect(
    '/store/:id/ads',
    ({ id }) => ({ path: '/profile', query: { tab: 'ads', storeId: id } }),
    'storeAds',
  ),
  redirect(
    '/store/:id/products',
    ({ id }, { query }) => ({ path: '/products', query: { ...query, storeId: id } }),
    'storeProducts',
  ),
  redirect(
    '/store/:id/device/add',
    ({ id }) => ({ path: '/devices/bind', query: { storeId: id } }),
    'addDevice',
  ),
  redirect('/upload', (_, { query: { storeId, deviceId } }) => ({
    path: '/create/upload',
    query: { storeId, deviceId },
  })),
  redirect(
    '/ad/:id/publish',
    ({ id }, { query }) => ({ path: `/ad/${id}`, query: { ...contextQuery(query), play: '1' } }),
    'adPublish',
  ),
  redirect('/ai-create', (_, to) => aiCreateRedirect(to)),
  redirect('/ad/new', toCreation),
  redirect('/ad/create', toCreation),
  redirect('/ad/:id/edit', toAd),
  redirect('/ad/template/image-edit/:id', toAd),
  redirect('/ad/template/:step(.*)*', toCreation),
  { path: '/:pathMatch(.*)*', redirect: '/' },
]

/** Every part of the kit on one page, for whoever works on the app. A release has neither route nor page. */
const workshop: RouteRecordRaw[] =
  import.meta.env.MODE !== 'production'
    ? [page('/kit', 'kit', () => import('./gallery/GalleryPage.vue'), { public: true, tab: 'home' })]
    : []

/**
 * The catch-all among the earlier addresses ranks lowest wherever it stands, so it takes only what
 * nothing else matches.
 */
export const routes: RouteRecordRaw[] = [...pages, ...workshop, legalDocument, ...earlierAddresses]

/**
 * Must remain a function declaration: the lists above call it while the module loads, and a
 * constant defined down here would not be ready yet.
 */
function page(
  path: string,
  name: string,
  component: Page,
  meta: RouteRecordRaw['meta'] = {},
): RouteRecordRaw {
  return { path, name, component, meta }
}

/**
 * Gets the parameters already encoded for use in a path, and the old location for its query.
 */
type Redirect = (params: Record<string, string>, to: RouteLocation) => RouteLocationRaw

/**
 * For addresses whose target depends on parameters or query. The router follows a redirect before
 * its guards run, so they see the new address, not the old one.
 */
function redirect(path: string, target: Redirect, name?: string): RouteRecordRaw {
  return {
    path,
    name,
    redirect: (to) => {
      // Repeatable parameters arrive as arrays, like the steps after /ad/template, and are left
      // out; a target can count on plain strings.
      const single = Object.entries(to.params).filter(([, value]) => typeof value === 'string')
      // The router has decoded the values, and targets write them into paths. Encoded again, a/b
      // becomes a%2Fb and stays one segment; 12 stays 12.
      return target(
        Object.fromEntries(single.map(([key, value]) => [key, encodeURIComponent(String(value))])),
        to,
      )
    },
  }
}

/**
 * For old addresses that lead to no particular ad. Their parameters are dropped, and the query
 * passes through contextQuery.
 */
function toCreation(_: Record<string, string>, { query }: RouteLocation): RouteLocationRaw {
  return { path: '/create', query: contextQuery(query) }
}

/**
 * Needs a route with an id: /ad/template/image-edit/9 leads to /ad/9.
 */
function toAd({ id }: Record<string, string>, { query }: RouteLocation): RouteLocationRaw {
  return { path: `/ad/${id}`, query: contextQuery(query) }
}

/**
 * One to ten digits with no leading zero, so 0 and 012 fail. A query key given twice arrives as an
 * array and fails too.
 */
const isId = (value: unknown): value is string => typeof value === 'string' && /^[1-9]\d{0,9}$/.test(value)

/**
 * A valid ad wins over a character: adId=12 with deviceId=3 gives /ad/12?deviceId=3. Otherwise the
 * chat opens, with the character if there is one.
 */
export function aiCreateRedirect({ query }: Pick<RouteLocation, 'query'>): RouteLocationRaw {
  const context = contextQuery(query)
  // Goes into the path unencoded, which holds because isId lets only digits through.
  if (isId(query.adId)) return { path: `/ad/${query.adId}`, query: context }
  const { characterSource, characterId } = query
  // Both or neither: with characterId=0 the source is dropped as well.
  const character =
    typeof characterSource === 'string' && isId(characterId) ? { characterSource, characterId } : {}
  return { path: '/create/ai', query: { ...context, ...character } }
}
