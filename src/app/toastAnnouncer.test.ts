import { closeToast, showToast } from 'vant'
import { expect, it, vi } from 'vitest'
import { installToastAnnouncer } from './toastAnnouncer'

it('reads each toast out as what it is, and the same words again once they were gone', async () => {
  installToastAnnouncer()
  const region = document.querySelector('.sr-only')
  for (let turn = 0; turn < 2; turn++) {
    showToast('Saved')
    await vi.waitFor(() => expect(region?.textContent).toBe('Saved'))
    expect(document.querySelector('[role=dialog], [tabindex]')).toBeNull()
    closeToast()
    await vi.waitFor(() => expect(region?.textContent).toBe(''))
  }
})
