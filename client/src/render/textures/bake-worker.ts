import { openBakedStore } from "./baked-store";
import type { BakeAnswer, BakeRequest } from "./bakery";
import { bakeByName } from "./baking-list";
import { cutoutLevels } from "./cutout-levels";

/** Bakes textures on a thread of its own. The name of a built file tells its contents; that of a source does not. */
const store = import.meta.env.DEV ? Promise.resolve(null) : openBakedStore(self.location.pathname);

type Post = (answer: BakeAnswer, transfer: Transferable[]) => void;

async function answer(request: BakeRequest): Promise<void> {
  const post = self.postMessage.bind(self) as Post;
  if ("painted" in request) {
    const levels = cutoutLevels(request.painted, request.size);
    post(
      { levels },
      levels.map(({ data }) => data.buffer),
    );
    return;
  }
  const kept = await store;
  const found = await kept?.find(request).catch(() => null);
  const baked = found ?? bakeByName(request);
  if (!found) kept?.keep(request, baked); // copies it before it is handed over
  post({ baked }, [baked.map.buffer, baked.normalMap.buffer]);
}

self.onmessage = ({ data }: MessageEvent<BakeRequest>) => void answer(data);
