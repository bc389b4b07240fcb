import type { CDM } from '#cdm';
import type { Markers } from '#readings/trace/trace';
import { correct } from './correct.ts';
import { changeEventNature, commentEvent, removeUserEvent, tagEventFalse, type SeenEvent } from './edit-event.ts';
import type { EventNature } from './event-nature.ts';
import { insertManualEventTargeted, insertManualEventTargetedFivePt } from './insert-event.ts';
import { recalculateAfter } from './recalculate.ts';

/** What a user changes in a result document, in a form that the screens can send to the host. */
export type DocumentEdit =
  | {
      readonly edit: 'comment';
      readonly event: SeenEvent;
      readonly comment: string;
      /** The comment is about the fibre that ends at the event. */
      readonly isOnFiber: boolean;
    }
  | { readonly edit: 'tagFalse'; readonly event: SeenEvent; readonly isFalse: boolean }
  | { readonly edit: 'changeNature'; readonly event: SeenEvent; readonly nature: EventNature }
  | { readonly edit: 'removeEvent'; readonly event: SeenEvent }
  /** The markers count in metres from the start of the fibre. With two of them only A and B are used. */
  | { readonly edit: 'addEvent'; readonly trace: number; readonly markersM: Markers; readonly markerCount: 2 | 5 }
  /** A setting of a test, by its path in the document. */
  | { readonly edit: 'correct'; readonly path: string; readonly value: unknown };

/** Changes the document in place. Returns whether anything has changed. */
export function editDocument(document: CDM, change: DocumentEdit): boolean {
  switch (change.edit) {
    case 'comment':
      return commentEvent(document, change.event, change.comment, change.isOnFiber);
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
