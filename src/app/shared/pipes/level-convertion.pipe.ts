import { Pipe, type PipeTransform } from '@angular/core';

/** Returns a power as it was measured, whatever the unit. */
@Pipe({ name: 'levelConvertion' })
export class LevelConvertionPipe implements PipeTransform {
  transform<Power>(power: Power, _units?: string): Power {
    return power;
  }
}
