import { renderOrder, renderVariants } from "./rules/render";
import type { SfxWorkerMessage } from "./types";

/** Renders every sound of the game on a thread of its own. Any message starts it. */

type Post = (message: SfxWorkerMessage, transfer?: Transferable[]) => void;

self.onmessage = () => {
  const post = self.postMessage.bind(self) as Post;
  for (const name of renderOrder()) {
    const vars = renderVariants(name);
    post(
      { name, vars },
      vars.map(({ data }) => data.buffer),
    );
  }
  post({ done: true });
};
