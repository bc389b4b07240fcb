import { Service } from '@angular/core';
import { Subject } from 'rxjs';

/** Asks areas of the screen to lay themselves out again. */
@Service()
export class LayoutService {
  private readonly areas = new Subject<string>();
  readonly refreshLayout$ = this.areas.asObservable();

  refreshLayout(area: string) {
    this.areas.next(area);
  }
}
