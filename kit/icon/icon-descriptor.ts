/** The SVGs of one icon: by edge style ("rounded", "sharp"), then by fill ("solid", …). */
export type IconForms = Readonly<Record<string, Readonly<Record<string, string>>>>;

export interface IconDescriptor {
  name: string;
  namespace?: string;
  /** One SVG, or one for each edge style and fill. */
  svg: string | IconForms;
  scale?: number;
}

export const isMultiFormIcon = (icon: IconDescriptor): icon is IconDescriptor & { svg: IconForms } =>
  typeof icon.svg === 'object' && 'sharp' in icon.svg;

/** Returns the SVG to draw and the full name of the icon, or undefined when the icon lacks this form. */
export function iconForm(icon: IconDescriptor, edge: string, fill: string) {
  const multiForm = isMultiFormIcon(icon);
  const svg = multiForm ? icon.svg[edge]?.[fill] : icon.svg;
  if (!icon.name || typeof svg !== 'string' || !svg) return undefined;
  const namespace = (icon.namespace ?? '') + (multiForm ? `-${edge}-${fill}` : '');
  return { svg, fullName: namespace ? `${namespace}:${icon.name}` : icon.name };
}
