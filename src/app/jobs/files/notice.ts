/** What a notice says, and its kind. */
export type Notice = readonly [text: string, kind: string];

export const [success, failed, warning, info] = [
  $localize`Success`,
  $localize`Failed`,
  $localize`Warning`,
  $localize`Info`,
];

/** Why nothing was done with it. */
export const deletedMeanwhile = $localize`It was deleted meanwhile.`;
