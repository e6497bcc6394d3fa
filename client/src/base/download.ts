import { inTime, NoAnswer } from "./in-time";

/** Milliseconds in which no download of the page brings anything: what is still missing then is not coming. */
const SILENCE = 15_000;

/** Rises with every piece that arrives. Browsers fetch few files at a time, so one may wait long for the others. */
let pieces = 0;

/** Waits for something that travels over the network, as long as anything arrives at all. */
export async function arriving<T>(coming: Promise<T>): Promise<T> {
  for (;;) {
    const before = pieces;
    try {
      const arrived = await inTime(coming, SILENCE);
      pieces++;
      return arrived;
    } catch (error) {
      if (!(error instanceof NoAnswer) || pieces === before) throw error;
    }
  }
}

/** `fetch` with the whole body at hand. It fails when the connection goes silent, instead of waiting for ever. */
export async function download(url: string, options: RequestInit = {}): Promise<Response> {
  const stop = new AbortController();
  try {
    const answer = await arriving(fetch(url, { ...options, signal: stop.signal }));
    const reader = answer.ok && answer.body?.getReader();
    if (!reader) return answer;
    const body: BlobPart[] = [];
    for (;;) {
      const { done, value } = await arriving(reader.read());
      if (done) return new Response(new Blob(body), answer);
      body.push(value);
    }
  } catch (error) {
    stop.abort(); // it would keep others from being fetched
    throw error;
  }
}
