import type { CDM } from '#cdm';
import type { Markers } from '#readings/trace/trace';
import { correct } from './correct.ts';
import { changeEventNature, commentEvent, removeUserEvent, tagEventFalse, type SeenEvent } from './edit-event.ts';
import type { EventNature } from './event-nature.ts';
import { insertManualEventTargeted, insertManualEventTargetedFivePt } from './insert-event.ts';
import { recalculateAfter } from './recalculate.ts';

/** A change of a result document, as the screens send it to the host. */
export type DocumentEdit =
  | {
      readonly edit: 'comment';
      readonly event: SeenEvent;
      readonly comment: string;
      /** Whether the comment is about the fibre that ends at the event. */
      readonly isOnFiber: boolean;
      /** The same event on other traces. */
      readonly sameEvents?: readonly SeenEvent[];
    }
  | { readonly edit: 'tagFalse'; readonly event: SeenEvent; readonly isFalse: boolean }
  | { readonly edit: 'changeNature'; readonly event: SeenEvent; readonly nature: EventNature }
  | { readonly edit: 'removeEvent'; readonly event: SeenEvent }
  /** Adds a splice. The markers are in metres from the start of the fibre; with a count of 2, only A and B are used. */
  | { readonly edit: 'addEvent'; readonly trace: number; readonly markersM: Markers; readonly markerCount: 2 | 5 }
  /** Sets a value by its path in the document, such as a setting of a test. */
  | { readonly edit: 'correct'; readonly path: string; readonly value: unknown };

/** Changes the document in place. Returns whether anything has changed. */
export function editDocument(document: CDM, change: DocumentEdit): boolean {
  switch (change.edit) {
    case 'comment':
      return commentEvent(document, change.event, change.comment, change.isOnFiber, change.sameEvents);
    case 'tagFalse':
      return tagEventFalse(document, change.event, change.isFalse);
    case 'changeNature':
      return changeEventNature(document, change.event, change.nature);
    case 'removeEvent':
      return removeUserEvent(document, change.event);
    case 'addEvent': {
      const { markersM, trace, markerCount } = change;
      return markerCount === 5
        ? insertManualEventTargetedFivePt(document, markersM, trace)
        : insertManualEventTargeted(document, markersM.A, markersM.B, trace);
    }
    case 'correct':
      return recalculateAfter(document, () => correct(document, change.path, change.value));
  }
}
