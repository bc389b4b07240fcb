import { inject, Service } from '@angular/core';
import {
  eventIcons,
  inferEventIconFromProperties,
  normalizeEventTypeName,
  resolveEventIconName,
} from '#readings/events/event-icon';
import { AssetImageService } from '../shared/images/asset-image.service.ts';

const labels: Readonly<Record<string, string>> = {
  FiberEnd: $localize`Fiber End`,
  FiberEnd_Splitter_2_N: $localize`Fiber End (Splitter)`,
  Slope: $localize`Slope`,
  Splice: $localize`Splice`,
  Bend: $localize`Bend`,
  Reflectance: $localize`Connector`,
  ConnectorOtdr: $localize`OTDR Connector`,
  First_Connect: $localize`First Connector`,
  Launch_Cable: $localize`Launch Cable`,
  Receive_Cable: $localize`Receive Cable`,
  Ghost: $localize`Ghost Reflection`,
  Jumper: $localize`Jumper`,
  Orl: $localize`ORL`,
  Splitter: $localize`Splitter`,
  Merged_Event: $localize`Merged Event`,
  Refl_Bend: $localize`Bend on connector`,
  Demux: $localize`Mux/Demux`,
  HCF_Adaptor_S2H: $localize`HCF Adaptor (SMF → HCF)`,
  HCF_Adaptor_H2S: $localize`HCF Adaptor (HCF → SMF)`,
  Ont_Detected: $localize`ONT Detected`,
  Ont_Failed: $localize`ONT Failed`,
  Unknown: $localize`Unknown Event`,
};

/** Pictures and names of OTDR events. An event's icon is known by its stem, such as "FiberEnd". */
@Service()
export class OtdrIconService {
  private readonly images = inject(AssetImageService);
  /** Pictures as data URLs by file name, such as "FiberEnd.png" and "FiberEnd-white.png" for the dark theme. */
  readonly iconCache = new Map<string, string>();

  readonly normalizeEventTypeName = normalizeEventTypeName;
  readonly resolveEventIconName = resolveEventIconName;
  readonly inferEventIconFromProperties = inferEventIconFromProperties;

  getIconLabel(iconName: string): string {
    return labels[iconName] ?? iconName;
  }

  async preloadIcons(): Promise<void> {
    for (const icon of eventIcons) {
      try {
        await this.load(`${icon}.png`);
        await this.load(`${icon}-white.png`);
      } catch (error) {
        console.warn(`[OtdrIconService] Could not preload icon for type "${icon}":`, error);
      }
    }
  }

  /** Of a kind that nobody has drawn: the picture of unknown events. */
  async loadIconBase64(iconName: string, isDark: boolean): Promise<string> {
    const fileOf = (icon: string) => `${icon}${isDark ? '-white' : ''}.png`;
    const cached = async (file: string) => this.iconCache.get(file) || this.load(file);
    return cached(fileOf(iconName)).catch(() => cached(fileOf('Unknown')));
  }

  private async load(file: string): Promise<string> {
    const image = await this.images.getAssetImageBase64(`otdr-icons/${file}`);
    this.iconCache.set(file, image);
    return image;
  }
}
