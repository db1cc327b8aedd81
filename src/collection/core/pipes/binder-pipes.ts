import { Pipe, type PipeTransform } from '@angular/core';
import { getBinderName, getCardCount, getRefQuantity, refMatches } from '../rules';

@Pipe({ name: 'bindername' })
export class BindernamePipe implements PipeTransform {
  readonly transform = getBinderName;
}

@Pipe({ name: 'refMatches' })
export class RefMatchesPipe implements PipeTransform {
  readonly transform = refMatches;
}

/** The copies in an index, such as a selection. */
@Pipe({ name: 'refTotal' })
export class RefTotalPipe implements PipeTransform {
  readonly transform = getCardCount;
}

/** The copies of one entry in an index. */
@Pipe({ name: 'refQuantity' })
export class RefQuantityPipe implements PipeTransform {
  readonly transform = getRefQuantity;
}
