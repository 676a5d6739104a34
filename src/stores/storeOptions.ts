import { t } from '@/core/messages/catalog'
import type { useContextStore } from '@/core/stores/context'
import { joined } from '@/core/text/joined'
import type { PickerOption } from '@/ui/picker/pickerOption'
import { industryLabel } from './store-form/industries'

type Stores = Pick<ReturnType<typeof useContextStore>, 'stores' | 'devicesByStore' | 'devicesError'>

/** The merchant's stores as a picker lists them, each with how many displays it has and its industry. */
export function storeOptions(
  { stores, devicesByStore, devicesError }: Stores,
  selectedId: number | null,
  countUnavailable: string,
): PickerOption[] {
  return stores.map(({ id, name, industry }) => {
    const count = devicesByStore[id]?.length
    const devices = devicesError[id]
      ? countUnavailable
      : count !== undefined && t('u.deviceCount', { n: count }, count)
    const detail = joined(devices, industryLabel(industry))
    return { id, name, detail, isSelected: id === selectedId }
  })
}
