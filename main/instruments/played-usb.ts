import { readdir, readlink } from 'node:fs/promises';
import { join } from 'node:path';
import type { Usb } from './usb.ts';

/**
 * Lets a folder stand for the USB sockets. In it, a symbolic link like `0805-M1` (product id and serial number) is an
 * instrument, and leads to the terminal that plays its port. A folder is a drive.
 */
export function playedUsb(folder: string): Usb {
  const entries = () => readdir(folder, { withFileTypes: true });
  return {
    async ports() {
      const links = (await entries()).filter((entry) => entry.isSymbolicLink());
      const ports = links.map(async ({ name }) => {
        const [productId = '', serialNumber] = name.split('-');
        const path = await readlink(join(folder, name)).catch(() => undefined); // pulled out a moment ago
        return path ? [{ path, productId: parseInt(productId, 16), serialNumber }] : [];
      });
      return (await Promise.all(ports)).flat();
    },
    drives: async () =>
      (await entries()).filter((entry) => entry.isDirectory()).map(({ name }) => ({ name, mount: join(folder, name) })),
  };
}
