const PATIENCE = 8000

/** Waits until a picture shows, but not for ever. False when it does not come. */
export async function preloadSharePicture(address: string): Promise<boolean> {
  const picture = new Image()
  picture.decoding = 'async'
  picture.src = address
  let timer: ReturnType<typeof setTimeout> | undefined
  const tooLate = new Promise<boolean>((settle) => {
    timer = setTimeout(() => settle(false), PATIENCE)
  })
  try {
    return await Promise.race([picture.decode().then(() => true), tooLate])
  } catch {
    return false
  } finally {
    clearTimeout(timer)
  }
}
