import { shallowRef } from 'vue'

/** On its way to the ad that it was made for: its key, and the address of the form that takes it. */
export const madeCharacter = shallowRef<{ key: string; form: string } | null>(null)
