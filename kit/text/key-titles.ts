const separated = (key: string | null | undefined) => (key ?? '').replace(/[A-Z]/g, ' $&');
const capitalised = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);

/** Returns "Some key name" for "someKeyName". */
export const camelToSentenceCase = (key: string | null | undefined) => capitalised(separated(key).toLowerCase());

/** Returns "Some Key Name" for "someKeyName". */
export const camelToTitleCase = (key: string | null | undefined) => capitalised(separated(key));
