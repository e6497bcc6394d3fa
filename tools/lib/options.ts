import { QUALITIES } from "../../client/src/render/settings";
import { UsageError } from "./usage-error";

export { UsageError };

type Options = Record<string, string | number | boolean>;

const namesOf = (defaults: Options): string =>
  Object.keys(defaults)
    .map((name) => `--${name}`)
    .join(", ");

/** Reads "--name value" and "--flag" from a command line, each as the type of its default; the rest are plain words. */
export function readOptions<T extends Options>(args: string[], defaults: T): { options: T; words: string[] } {
  const options: Options = { ...defaults };
  const words: string[] = [];
  for (let i = 0; i < args.length; i++) {
    const arg = args[i] ?? "";
    if (!arg.startsWith("--")) {
      words.push(arg);
      continue;
    }
    const [name = "", joined] = arg.slice(2).split(/=(.*)/s);
    if (!Object.hasOwn(defaults, name)) throw new UsageError(`Unknown option ${arg}. Known: ${namesOf(defaults)}`);
    if (typeof defaults[name] === "boolean") {
      options[name] = joined !== "false";
      continue;
    }
    const text = joined ?? args[++i];
    const value = typeof defaults[name] === "number" ? Number(text || Number.NaN) : text;
    if (value === undefined || Number.isNaN(value))
      throw new UsageError(`The option --${name} needs ${value === undefined ? "a value" : "a number"}.`);
    options[name] = value;
  }
  return { options: options as T, words };
}

/** For commands without plain words. npm itself swallows the names of options that stand before "--". */
export function readOnlyOptions<T extends Options>(args: string[], defaults: T): T {
  const { options, words } = readOptions(args, defaults);
  if (words.length) throw new UsageError(`"${words[0]}" is no option. These may follow " -- ": ${namesOf(defaults)}`);
  return options;
}

/** A window's size, such as "1280x720". */
export function readSize(text: string): { width: number; height: number } {
  const [, width, height] = /^(\d+)x(\d+)$/.exec(text) ?? [];
  if (!width || !height) throw new UsageError(`"${text}" is no size. Write it like 1280x720.`);
  return { width: Number(width), height: Number(height) };
}

/** One or more qualities, with commas between them. */
export function readQualities(text: string): string[] {
  const qualities = text.split(",");
  const unknown = qualities.find((quality) => !QUALITIES.includes(quality));
  if (unknown !== undefined) throw new UsageError(`There is no quality "${unknown}", only ${QUALITIES.join(", ")}.`);
  return qualities;
}
