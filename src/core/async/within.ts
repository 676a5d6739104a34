/** Rejects once an answer that may never come has taken too long. Whatever was asked goes on by itself. */
export function within<T>(time: number, answer: Promise<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error('no answer')), time)
    void answer.then(resolve, reject).finally(() => clearTimeout(timer))
  })
}
