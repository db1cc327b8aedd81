import { concat, concatMap, map, type Observable, of, repeat, timer } from 'rxjs';

const PHRASES = [
  'Play - Your way',
  'Start - Your adventure here',
  'Collect - All the cards',
  'Practice - With friends',
  'Trade - With confidence',
  'Stay current - With Magic',
  'Win - With a smile',
];
const PHRASE_TIME = 5000;
const RUNS = 3;

/** The phrases in turn, three times over. The last one of a run gives way to the next run at once. */
export function introText$(): Observable<string> {
  const [first = '', ...rest] = PHRASES;
  const later$ = of(...rest).pipe(concatMap((text) => timer(PHRASE_TIME).pipe(map(() => text))));
  return concat(of(first), later$).pipe(repeat(RUNS));
}
