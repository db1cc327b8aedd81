/** One line of the table. `ours` and `reference` are in `unit`; the goal is judged by `met`. */
export interface Row {
  work: string;
  ours: number;
  reference?: number;
  /** What the reference does. */
  against?: string;
  unit?: string;
  goal: string;
  met: boolean;
}

/** The default export of every `*.bench.ts`. */
export type Benchmark = () => Row[] | Promise<Row[]>;

/** The median time of one call in milliseconds, after a few calls that let the compiler warm up. */
export async function measure(work: () => unknown, { runs = 15, calls = 1 } = {}): Promise<number> {
  const times: number[] = [];
  for (let run = -Math.min(3, runs); run < runs; run++) {
    const start = performance.now();
    for (let call = 0; call < calls; call++) {
      const result = work();
      if (result instanceof Promise) await result;
    }
    if (run >= 0) times.push((performance.now() - start) / calls);
  }
  return times.sort((a, b) => a - b)[times.length >> 1] ?? NaN;
}

type Comparison = Pick<Row, 'work' | 'ours' | 'unit'> & { reference: number; against: string };

export function within(times: number, row: Comparison): Row {
  return { ...row, goal: `within ${times} times`, met: row.ours <= row.reference * times };
}

export function faster(times: number, row: Comparison): Row {
  return { ...row, goal: `${times} times faster`, met: row.ours * times <= row.reference };
}

export function under(limit: number, row: Pick<Row, 'work' | 'ours' | 'unit'>): Row {
  return { ...row, goal: `under ${limit} ${row.unit ?? 'ms'}`, met: row.ours <= limit };
}
