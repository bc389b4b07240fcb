/** The fields of a row that users can edit, in the grid and in dialogs. */
export const editedFields = ['Location', 'technician', 'site'] as const;
export type EditedField = (typeof editedFields)[number];

const messages: Readonly<Record<EditedField, { empty: string; space: string }>> = {
  Location: { empty: $localize`Label cannot be empty.`, space: $localize`Label cannot start with a space.` },
  technician: {
    empty: $localize`Technician cannot be empty.`,
    space: $localize`Technician cannot start with a space.`,
  },
  site: { empty: $localize`Site cannot be empty.`, space: $localize`Site cannot start with a space.` },
};

/** Returns why a text can't be stored, or undefined when it can. */
export function validateValue(field: EditedField, value: string): string | undefined {
  if (!value.trim()) return messages[field].empty;
  return /^\s/.test(value) ? messages[field].space : undefined;
}
