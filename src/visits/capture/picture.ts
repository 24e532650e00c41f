/** Pictures whose data URL is at most this long are sent unchanged. */
const smallEnough = 20_000;

const addressLength = ({ type, size }: Blob): number => `data:${type};base64,`.length + 4 * Math.ceil(size / 3);

const addressOf = (file: Blob): Promise<string> =>
  new Promise((read, failed) => {
    const reader = new FileReader();
    reader.onload = () => read(reader.result as string);
    reader.onerror = () => failed(reader.error);
    reader.readAsDataURL(file);
  });

/** Returns a photo as a data URL, with its sides reduced to `percent`. Rejects files that the browser can't show. */
export async function reducedPicture(file: Blob, percent: number): Promise<string> {
  const bitmap = await createImageBitmap(file);
  try {
    if (addressLength(file) <= smallEnough) return await addressOf(file);
    const scale = Math.min(percent, 100) / 100;
    const part = { x: 0, y: 0, width: bitmap.width, height: bitmap.height };
    return drawn(bitmap, part, scale, file.type);
  } finally {
    bitmap.close();
  }
}

export interface Area {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Draws an area of a picture. Full quality would look the same, and take four times as long to send. */
export function drawn(source: CanvasImageSource, { x, y, width, height }: Area, scale: number, type: string): string {
  const canvas = document.createElement('canvas');
  canvas.width = Math.max(1, Math.round(width * scale));
  canvas.height = Math.max(1, Math.round(height * scale));
  const context = canvas.getContext('2d') as CanvasRenderingContext2D;
  context.imageSmoothingQuality = 'high';
  context.drawImage(source, x, y, width, height, 0, 0, canvas.width, canvas.height);
  return canvas.toDataURL(type, 0.9);
}
