/**
 * Machines have slow moments, and those only ever add to a time. What a page costs by itself, it costs every time. Not for multiples of another time,
 * which a slow moment may make smaller.
 */

const TRIES = 3;

/** The rows that `measure` answers. While one is over its budget, all are measured again, and the least figure of each counts. */
export async function measureCalmly(measure) {
  let rows = await measure();
  for (let tried = 1; tried < TRIES && rows.some(isOver); tried++) {
    const again = await measure();
    rows = rows.map((row, place) => ({ ...row, measured: Math.min(row.measured, again[place].measured) }));
  }
  return rows;
}

export const isOver = ({ measured, budget }) => budget !== undefined && measured > budget;
