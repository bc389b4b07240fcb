import { readdir, readlink } from 'node:fs/promises';
import { join } from 'node:path';
import type { Usb } from './usb.ts';

/**
 * Lists the entries of a folder as if they were plugged into USB. A symbolic link such as `0805-M1` (product id and
 * serial number) is an instrument, and points to the terminal that serves as its port. A folder is a drive.
 */
export function simulatedUsb(folder: string): Usb {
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
