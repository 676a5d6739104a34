/**
 * Tells from the first bytes of a file whether it is a newer phone photo or a film, and how a JPEG
 * was held. The exported functions load only a small slice through `firstBytes` and compare it at
 * fixed offsets. A file that cannot be read yields no bytes, which leads to the plain results: an
 * empty type, no film, orientation 1.
 */
const ascii = (bytes: Uint8Array, from: number, to: number) =>
  String.fromCharCode(...bytes.subarray(from, to))

async function firstBytes(file: Blob, count: number): Promise<Uint8Array> {
  try {
    return new Uint8Array(await file.slice(0, count).arrayBuffer())
  } catch {
    return new Uint8Array()
  }
}

const AVIF_BRANDS = ['avif', 'avis']
const HEIC_BRANDS = ['heic', 'heix', 'hevc', 'hevx', 'mif1', 'msf1', 'heim', 'heis']

/** The type of a photo in one of the newer formats of phones, whatever its name says; empty for all others. */
export async function phonePhotoType(file: Blob): Promise<'image/avif' | 'image/heic' | ''> {
  const bytes = await firstBytes(file, 12)
  if (ascii(bytes, 4, 8) !== 'ftyp') return ''
  const brand = ascii(bytes, 8, 12)
  if (AVIF_BRANDS.includes(brand)) return 'image/avif'
  return HEIC_BRANDS.includes(brand) ? 'image/heic' : ''
}

/** Whether a file begins like a film, whatever its name says. */
export async function isVideoFile(file: Blob): Promise<boolean> {
  const bytes = await firstBytes(file, 12)
  const start = ascii(bytes, 0, 4)
  const kind = ascii(bytes, 8, 12)
  if (start === '\x1a\x45\xdf\xa3' || start === 'OggS' || start === 'FLV\x01') return true
  // RIFF also holds WebP pictures and WAV sound, so the kind at byte 8 decides.
  if (start === 'RIFF') return kind === 'AVI '
  // Photos and films share the `ftyp` box; whatever has no known photo brand counts as a film.
  return ascii(bytes, 4, 8) === 'ftyp' && (await phonePhotoType(file)) === ''
}

const EXIF_WINDOW = 128 * 1024
const ORIENTATION_TAG = 0x0112

/** How a JPEG was held when it was taken: 1 for upright, up to 8. */
export async function jpegOrientation(file: Blob): Promise<number> {
  const bytes = await firstBytes(file, EXIF_WINDOW)
  try {
    return readOrientation(new DataView(bytes.buffer), bytes)
  } catch {
    // A segment ended before what it announced.
    return 1
  }
}

function readOrientation(view: DataView, bytes: Uint8Array): number {
  if (view.getUint16(0) !== 0xffd8) return 1
  let marker = 2
  while (marker + 4 <= bytes.length && bytes[marker] === 0xff) {
    const kind = bytes[marker + 1]
    // Extra 0xff bytes may fill the space before a marker.
    if (kind === 0xff) {
      marker++
      continue
    }
    // The length counts its own two bytes but not the marker's: a segment at 2 with length 16 is
    // followed by the next at 20.
    const length = view.getUint16(marker + 2)
    if (kind === 0xda || kind === 0xd9 || length < 2) return 1
    const end = Math.min(bytes.length, marker + 2 + length)
    if (kind === 0xe1 && ascii(bytes, marker + 4, marker + 10) === 'Exif\0\0') {
      // Offsets in the TIFF data count from its own start, so it gets its own view. Reading past
      // the end throws, and `jpegOrientation` then returns 1.
      return readTiffOrientation(new DataView(bytes.buffer, marker + 10, end - marker - 10))
    }
    marker += 2 + length
  }
  return 1
}

function readTiffOrientation(tiff: DataView): number {
  const order = tiff.getUint16(0)
  const little = order === 0x4949
  if ((!little && order !== 0x4d4d) || tiff.getUint16(2, little) !== 42) return 1
  const directory = tiff.getUint32(4, little)
  const count = tiff.getUint16(directory, little)
  // Entries of 12 bytes follow the two-byte count: with the directory at 8 they start at 10, 22
  // and so on. The value sits at byte 8 of its entry.
  for (let entry = directory + 2; entry < directory + 2 + count * 12; entry += 12) {
    if (tiff.getUint16(entry, little) !== ORIENTATION_TAG) continue
    const orientation = tiff.getUint16(entry + 8, little)
    return orientation >= 1 && orientation <= 8 ? orientation : 1
  }
  return 1
}
