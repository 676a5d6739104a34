import type { PermissionState } from '@capacitor/core'

// Loaded when somebody first needs it: most visits never open the camera.
const loadPlugin = () => import('@capacitor/camera')

export type CameraProblem = 'cancelled' | 'denied' | 'unavailable'

/** Opens the phone's camera. Gives the photo, or why there is none. */
export async function takePhoto(): Promise<File | CameraProblem> {
  const { Camera, CameraErrorCode } = await loadPlugin()
  try {
    const { webPath } = await Camera.takePhoto({
      quality: 90,
      correctOrientation: true,
      saveToGallery: false,
      editable: 'no',
    })
    return webPath ? await readPhoto(webPath) : 'unavailable'
  } catch (error) {
    const code = typeof error === 'object' && error !== null && 'code' in error ? error.code : ''
    if (code === CameraErrorCode.TakePhotoCancelled) return 'cancelled'
    return code === CameraErrorCode.CameraPermissionDenied ? 'denied' : 'unavailable'
  }
}

async function readPhoto(address: string): Promise<File> {
  const picture = await (await fetch(address)).blob()
  const now = Date.now()
  return new File([picture], `photo-${now}.jpg`, { type: picture.type || 'image/jpeg', lastModified: now })
}

/** Reads the permission without asking for it. */
export async function cameraPermission(): Promise<PermissionState | 'limited'> {
  const { Camera } = await loadPlugin()
  return (await Camera.checkPermissions()).camera
}
