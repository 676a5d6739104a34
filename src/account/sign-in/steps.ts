import { showToast } from 'vant'
import { retriedComponent } from '@/core/async/retriedComponent'
import { t } from '@/core/messages/catalog'

const loaders = {
  register: () => import('@/account/register/RegisterPanel.vue'),
  forgot: () => import('@/account/recovery/ForgotFlow.vue'),
}

// An address can open a step at once; then there is nothing to stay on while it does not load.
export const RegisterPanel = retriedComponent(loaders.register)
export const ForgotFlow = retriedComponent(loaders.forgot)

/** Fetches a step that the merchant asked for. Without a connection it says so, and the page stays as it is. */
export async function fetchStep(name: keyof typeof loaders): Promise<boolean> {
  try {
    await loaders[name]()
    return true
  } catch {
    showToast(t('common.networkError'))
    return false
  }
}
