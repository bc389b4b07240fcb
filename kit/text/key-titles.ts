const separated = (key: string | null | undefined) => (key ?? '').replace(/[A-Z]/g, ' $&');
const capitalised = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);

/** "someKeyName" as "Some key name". */
export const camelToSentenceCase = (key: string | null | undefined) => capitalised(separated(key).toLowerCase());

/** "someKeyName" as "Some Key Name". */
export const camelToTitleCase = (key: string | null | undefined) => capitalised(separated(key));
