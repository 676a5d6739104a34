import { defineAsyncComponent, type Component } from 'vue'
import { showToast } from 'vant'
import { t } from '@/core/messages/catalog'

const loaders = {
  register: () => import('@/account/register/RegisterPanel.vue'),
  forgot: () => import('@/account/recovery/ForgotFlow.vue'),
}

const RETRY_AFTER = 3000

/** An address can open a step at once; then there is nothing to stay on while it does not load. */
function step<Step extends Component>(loader: () => Promise<{ default: Step }>) {
  return defineAsyncComponent({ loader, onError: (_error, retry) => void setTimeout(retry, RETRY_AFTER) })
}
export const RegisterPanel = step(loaders.register)
export const ForgotFlow = step(loaders.forgot)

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
