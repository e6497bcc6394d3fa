/*
 * Samples allocations while `run` works, then walks the call tree from its head and sums each
 * node's own bytes under a "function < caller" key.
 */
import type { CDPSession } from "playwright-core";

type HeapNode = { callFrame: { functionName: string; lineNumber: number }; selfSize: number; children: HeapNode[] };

/** Bytes that were set aside while something ran, by function and caller; what was swept meanwhile counts, too. */
export async function setAside(session: CDPSession, run: () => Promise<unknown>): Promise<Map<string, number>> {
  await session.send("HeapProfiler.enable");
  const swept = { includeObjectsCollectedByMajorGC: true, includeObjectsCollectedByMinorGC: true };
  await session.send("HeapProfiler.startSampling", { samplingInterval: 1024, ...swept });
  await run();
  const { profile } = await session.send("HeapProfiler.stopSampling");
  const bytes = new Map<string, number>();
  const visit = (node: HeapNode, caller: string): void => {
    const name = node.callFrame.functionName || `(${caller}:${node.callFrame.lineNumber})`;
    const key = `${name} < ${caller}`;
    // The same pair can turn up on several branches, so sizes are added, not overwritten.
    bytes.set(key, (bytes.get(key) ?? 0) + node.selfSize);
    for (const child of node.children) visit(child, name);
  };
  visit(profile.head, "");
  return bytes;
}
