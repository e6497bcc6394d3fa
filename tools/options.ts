/** Reads "--name value" and "--flag" from a command line; the rest are plain words. */
export function readOptions<T extends Record<string, string | boolean>>(
  args: string[],
  defaults: T,
): { options: T; words: string[] } {
  const options: Record<string, string | boolean> = { ...defaults };
  const words: string[] = [];
  for (let i = 0; i < args.length; i++) {
    const arg = args[i] ?? "";
    if (!arg.startsWith("--")) {
      words.push(arg);
      continue;
    }
    const [name = "", joined] = arg.slice(2).split(/=(.*)/s);
    if (!(name in defaults)) {
      const known = Object.keys(defaults).map((key) => `--${key}`);
      throw new UsageError(`Unknown option ${arg}. Known: ${known.join(", ")}`);
    }
    if (typeof defaults[name] === "boolean") options[name] = joined !== "false";
    else {
      const value = joined ?? args[++i];
      if (value === undefined) throw new UsageError(`The option --${name} needs a value.`);
      options[name] = value;
    }
  }
  return { options: options as T, words };
}

/** Something the caller can put right: the launcher shows the message alone. */
export class UsageError extends Error {
  readonly plain = true;
}
