/** Something the caller can put right: the launcher shows the message alone. */
export class UsageError extends Error {
  readonly plain = true;
}
