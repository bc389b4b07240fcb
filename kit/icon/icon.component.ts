import { Component, computed, inject, InjectionToken, input, Service, ViewEncapsulation } from '@angular/core';
import { DomSanitizer, type SafeHtml } from '@angular/platform-browser';
import { iconForm, type IconDescriptor } from './icon-descriptor.ts';
import { icons, type IconName } from './icons.ts';

export type IconSize = 'normal' | 'small' | 'xsmall' | 'xxsmall' | 'large' | 'xlarge' | 'xxlarge';

export interface IconConfiguration {
  defaultEdge?: string;
  defaultFill?: string;
}
export const ICON_CONFIGURATION = new InjectionToken<IconConfiguration>('OrvennaIconConfiguration', {
  factory: () => ({ defaultEdge: 'rounded', defaultFill: 'solid' }),
});
export const provideIconConfiguration = (useValue: IconConfiguration) => ({ provide: ICON_CONFIGURATION, useValue });

/** Keeps the SVG of each icon by its full name. A different SVG that comes later under the same name is ignored. */
@Service()
class DrawnIcons {
  private readonly sanitizer = inject(DomSanitizer);
  private readonly drawn = new Map<string, SafeHtml>();

  markup(fullName: string, svg: string): SafeHtml {
    const markup = this.drawn.get(fullName) ?? this.sanitizer.bypassSecurityTrustHtml(svg);
    this.drawn.set(fullName, markup);
    return markup;
  }
}

/**
 * Draws an icon of `icons.ts` by its name, or one that the caller describes. It has the colour of the text, and is 16px
 * high unless `size` or `--icon-size` of an element around it says otherwise.
 */
@Component({
  selector: 'orvenna-icon',
  template: '',
  host: {
    'aria-hidden': 'true',
    '[class]': 'classes()',
    '[style.--icon-svg-scale]': 'descriptor()?.scale',
    '[innerHTML]': 'markup()',
  },
  encapsulation: ViewEncapsulation.None,
  styles: `
    .orvenna-icon {
      display: inline-block;
      flex: none;
      width: var(--icon-size, var(--lum-icon));
      height: var(--icon-size, var(--lum-icon));
      vertical-align: -3px;
      overflow: visible;
    }
    .orvenna-icon > svg {
      display: block;
      width: 100%;
      height: 100%;
      overflow: visible;
      stroke-width: 1.75;
      transform: scale(var(--icon-svg-scale, 1));
    }
    .icon-override-size-xxsmall {
      --icon-size: 10px;
    }
    .icon-override-size-xsmall {
      --icon-size: 12px;
    }
    .icon-override-size-small {
      --icon-size: 14px;
    }
    .icon-override-size-normal {
      --icon-size: 16px;
    }
    .icon-override-size-large {
      --icon-size: 18px;
    }
    .icon-override-size-xlarge {
      --icon-size: 22px;
    }
    .icon-override-size-xxlarge {
      --icon-size: 32px;
    }
  `,
})
export class IconComponent {
  readonly icon = input<IconName | IconDescriptor>();
  readonly size = input<IconSize>();
  readonly edge = input<string>();
  readonly fill = input<string>();

  private readonly configuration = inject(ICON_CONFIGURATION);
  private readonly drawn = inject(DrawnIcons);

  protected readonly classes = computed(() => `orvenna-icon ${this.size() ? `icon-override-size-${this.size()}` : ''}`);
  protected readonly descriptor = computed((): IconDescriptor | undefined => {
    const icon = this.icon();
    return typeof icon === 'string' ? { name: icon, namespace: 'lucide', svg: icons[icon] } : icon;
  });
  protected readonly markup = computed(() => {
    const icon = this.descriptor();
    const edge = this.edge() ?? this.configuration.defaultEdge ?? 'rounded';
    const fill = this.fill() ?? this.configuration.defaultFill ?? 'solid';
    const form = icon && iconForm(icon, edge, fill);
    return form ? this.drawn.markup(form.fullName, form.svg) : '';
  });
}
