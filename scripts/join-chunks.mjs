/*
 * A group is a list of chunks that become one file. An entry is a group that begins with what an
 * `import()` names, such as a page: opening it loads all that it imports.
 */

/** What one more request costs on a slow line, as if it were so many more bytes of code. */
const REQUEST_BYTES = 8000;

/** A group's closure: itself, the groups whose code it imports, and theirs. */
function closureOf(group) {
  const closure = new Set([group]);
  // What is added during the loop is visited too. Groups may import each other.
  for (const { imports } of closure) for (const next of imports) closure.add(next);
  return closure;
}

/** The two groups by whose union the entries load fastest. None if no union helps. */
function findBestPair(groups) {
  const closures = new Map(groups.map((group) => [group, closureOf(group)]));
  const loads = groups.filter(({ isEntry }) => isEntry).map((entry) => closures.get(entry));
  const joinable = groups.filter(({ isFixed }) => !isFixed);
  const users = new Map(
    joinable.map((group) => [group, new Set(loads.filter((load) => load.has(group)))]),
  );
  /** What the users of one group would load besides if the other came with it. */
  const costOf = (group, other) => {
    let cost = 0;
    for (const load of users.get(group).difference(users.get(other))) {
      for (const needed of closures.get(other)) {
        if (!load.has(needed)) cost += needed.size + (needed === other ? 0 : REQUEST_BYTES);
      }
    }
    return cost;
  };
  /** Whether a third group lies between the two: it and their union would import each other. */
  const isBetween = (from, to) =>
    [...from.imports].some((next) => next !== to && closures.get(next).has(to));

  let best;
  let most = 0;
  for (const [index, a] of joinable.entries()) {
    for (const b of joinable.slice(index + 1)) {
      const shared = users.get(a).intersection(users.get(b)).size;
      const [onlyA, onlyB] = [users.get(a).size - shared, users.get(b).size - shared];
      // Quick to tell, and enough for nearly all pairs.
      if (shared * REQUEST_BYTES - onlyA * b.size - onlyB * a.size <= most) continue;
      const gain = shared * REQUEST_BYTES - costOf(a, b) - costOf(b, a);
      if (gain <= most || isBetween(a, b) || isBetween(b, a)) continue;
      most = gain;
      best = [a, b];
    }
  }
  return best;
}

function join(groups, pair) {
  const joined = {
    files: pair.flatMap(({ files }) => files),
    size: pair[0].size + pair[1].size,
    imports: new Set(pair.flatMap(({ imports }) => [...imports])).difference(new Set(pair)),
  };
  const others = groups.filter((group) => !pair.includes(group));
  for (const { imports } of others) {
    if (pair.filter((one) => imports.delete(one)).length) imports.add(joined);
  }
  return [...others, joined];
}

/**
 * Tells which of the builder's chunks should become one file: a page then needs far fewer requests,
 * and loads little code that it doesn't use. Chunks that an `import()` names stay apart.
 * @param outputs the chunks in the builder's statistics
 * @param loaded the chunks that every page has already
 * @param made lists of chunks that become one file in any case
 */
export function joinChunks(outputs, loaded, made) {
  const isMade = new Set(made.flat());
  const alone = Object.keys(outputs).filter(
    (file) => file.endsWith('.js') && !loaded.includes(file) && !isMade.has(file),
  );
  let groups = [...made, ...alone.map((file) => [file])].map((files) => {
    const isEntry = files.some((file) => outputs[file].entryPoint);
    const size = files.reduce((sum, file) => sum + outputs[file].bytes, 0);
    return { files, size, isEntry, isFixed: isEntry || made.includes(files), imports: new Set() };
  });
  const groupOf = new Map(groups.flatMap((group) => group.files.map((file) => [file, group])));
  for (const [file, group] of groupOf) {
    for (const { path, kind } of outputs[file].imports) {
      const imported = kind === 'import-statement' && groupOf.get(path);
      if (imported && imported !== group) group.imports.add(imported);
    }
  }
  for (let pair; (pair = findBestPair(groups));) groups = join(groups, pair);
  return groups.filter(({ files, isFixed }) => !isFixed && files.length > 1).map((g) => g.files);
}
