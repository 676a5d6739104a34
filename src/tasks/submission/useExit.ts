/** Some ways out lose nothing, so that nobody is asked about the input. */
export function useExit() {
  let isLeaving = false

  async function leave(go: () => Promise<unknown>): Promise<void> {
    isLeaving = true
    try {
      await go()
    } finally {
      isLeaving = false
    }
  }

  return { leave, isLeaving: () => isLeaving }
}

export type Exit = ReturnType<typeof useExit>
