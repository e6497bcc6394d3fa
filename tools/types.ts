/*
 * Runs tsc without writing output, passing on the given arguments.
 */
import { runLocal } from "./local";

export default (args: string[]): number => runLocal("tsc", ["--noEmit", ...args]).code;
