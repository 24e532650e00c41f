import { mkdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { dirname, extname, join } from 'node:path';
import type { Files } from './tables';

const types: Record<string, string> = {
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.webp': 'image/webp',
  '.svg': 'image/svg+xml',
  '.xlsx': 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
};
export const typeOf = (name: string): string => types[extname(name).toLowerCase()] ?? 'application/octet-stream';
/** The first bytes of PNG, JPEG and WEBP files. */
const beginnings = [/^\x89PNG\r\n/, /^\xff\xd8\xff/, /^RIFF....WEBP/s];

/** Whether an upload is a picture by both name and content. SVG isn't allowed, since it can contain scripts. */
export const isPhoto = (name: string, content: Buffer): boolean =>
  /\.(png|jpe?g|webp)$/i.test(name) && beginnings.some(start => start.test(content.toString('latin1', 0, 12)));

/** Whether a file name stays inside the folder. Names can come from requests. */
const isInside = (name: string): boolean =>
  !/[\\\0]/.test(name) && name.split('/').every(part => part.replaceAll('.', '') !== '');

export function memoryFiles(): Files {
  const held = new Map<string, Buffer>();
  return { put: (name, content) => void held.set(name, content), get: name => held.get(name) };
}

export function diskFiles(folder: string): Files {
  const place = (name: string): string => join(folder, name);
  return {
    put(name, content) {
      if (!isInside(name)) throw new Error(`${name} is no name for a file.`);
      mkdirSync(dirname(place(name)), { recursive: true });
      writeFileSync(place(name), content);
    },
    get: name =>
      isInside(name) && statSync(place(name), { throwIfNoEntry: false })?.isFile()
        ? readFileSync(place(name))
        : undefined,
  };
}
