/*
 * Renders eight films, one after another, by drawing their frames in order and piping the raw
 * pixels into ffmpeg, which writes an MP4 for each picture and shape.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import sharp from 'sharp'
import { FILM_SECONDS, FILM_SIZES, filmFrame, type Shape } from '../artwork/film'

// Draws the films anew; needs ffmpeg. From the project's folder:
// node -e "import('vite').then((vite) => vite.runnerImport('./service/media/films/encode.ts', { configFile: false }))"

const RATE = 20

for (const picture of ['noodles', 'icedTea', 'shop', 'gift'] as const) {
  for (const shape of ['landscape', 'portrait'] satisfies Shape[]) {
    const size = FILM_SIZES[shape].join('x')
    // Raw video has no header, so layout, size and rate must be told before the input.
    const input = ['-f', 'rawvideo', '-pix_fmt', 'rgb24', '-s', size, '-r', String(RATE), '-i', '-']
    const output = ['-c:v', 'libx264', '-preset', 'veryslow', '-crf', '30', '-pix_fmt', 'yuv420p']
    const file = `service/media/films/${picture}-${shape}.mp4`
    const encoder = spawn('ffmpeg', ['-y', ...input, ...output, '-movflags', '+faststart', file], {
      stdio: ['pipe', 'ignore', 'inherit'],
    })
    for (let frame = 0; frame < RATE * FILM_SECONDS; frame++) {
      const drawing = sharp(Buffer.from(filmFrame(picture, shape, frame / RATE)))
      // rgb24 has three bytes to a pixel; an alpha channel would shift all that follows.
      const pixels = await drawing.removeAlpha().raw().toBuffer()
      // Waits while the pipe is full, or frames would pile up in memory.
      if (!encoder.stdin.write(pixels)) await once(encoder.stdin, 'drain')
    }
    encoder.stdin.end()
    await once(encoder, 'close')
  }
}
