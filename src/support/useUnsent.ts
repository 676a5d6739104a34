import { ref, watch, type Ref } from 'vue'
import { asRecord } from '@/core/records'
import { storedRecord, userKey } from '@/core/storage/storedRecord'
import { useUserStore } from '@/core/stores/user'

/** What the merchant has typed and not sent: it outlives a look at another page and a reload. */
export interface Unsent<Fields> {
  fields: Ref<Fields>
  /** To be called before it is sent. The result empties the form, for the one who sent it, wherever they are by then. */
  sending: () => () => void
}

export function useUnsent<Fields extends Readonly<Record<string, string>>>(
  /** The name of the record up to the user's id, and what follows that. */
  [name, suffix]: readonly [name: string, suffix: string],
  read: (stored: Record<string, unknown>) => Fields,
): Unsent<Fields> {
  const user = useUserStore()
  const record = () =>
    storedRecord<Fields>({
      key: userKey(name, user.userInfo?.id) + suffix,
      storage: 'work',
      read: (value) => read(asRecord(value)),
    })
  const kept = () => record().read() ?? read({})
  const fields = ref(kept()) as Ref<Fields>

  function keep(): void {
    if (Object.values(fields.value).some((text) => text)) record().write(fields.value)
    else record().remove()
  }
  watch(fields, keep, { deep: true, flush: 'sync' })
  watch(
    () => user.userInfo?.id,
    () => (fields.value = kept()),
    { flush: 'sync' },
  )

  return {
    fields,
    sending() {
      const sent = record()
      const sender = user.userInfo?.id
      return () => {
        sent.remove()
        if (sender === user.userInfo?.id) fields.value = read({})
      }
    },
  }
}
