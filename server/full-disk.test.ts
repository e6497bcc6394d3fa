import { expect, test, vi } from "vitest";
import type { ItemStack } from "../client/src/data/types";
import { Pal, playing, quickSecrets } from "./fixtures";
import { MemoryStore } from "./store";
import { GameServer } from "./world";

class Disk extends MemoryStore {
  full = false;

  override write(data: Parameters<MemoryStore["write"]>[0]): undefined {
    if (this.full) return Promise.reject(new Error("no space left")) as never;
    return super.write(data);
  }
}

test("a full disk is told once, keeps nothing for safe that is not, and loses nothing", async () => {
  const error = vi.spyOn(console, "error").mockImplementation(() => {});
  const clock = { t: 1_800_000_000 };
  const store = new Disk();
  const server = new GameServer({ store, secrets: quickSecrets, now: () => clock.t, zones: [] });
  const logs = (): ItemStack[] => [{ id: "tora", qty: 5 }];
  const [ana, rui, lia] = [new Pal("Ana", logs(), 100), new Pal("Rui"), new Pal("Lia")];
  const play = playing(server, clock, ana, rui, lia);
  ana.connect(server);
  rui.connect(server);
  await play(1);

  store.full = true;
  ana.ask({ t: "gsend", to: rui.id, off: { items: [{ i: 0, qty: 5 }], gold: 30 } });
  await play(0.5);
  rui.ask({ t: "ganswer", id: rui.last("gift")?.id, yes: true });
  await play(1);
  rui.heard = [];
  ana.save();
  lia.connect(server);
  await play(30);
  expect(error).toHaveBeenCalledOnce();
  expect(ana.last("saved")?.ok).toBe(false);
  expect([rui.record.gold, lia.last("auth")]).toEqual([0, undefined]);
  const told = () => [ana, lia].map((pal) => pal.heard.filter(({ name }) => name === "Aviso").length);
  expect(told()).toEqual([1, 1]);

  store.full = false;
  await play(8);
  expect([ana.record.gold, rui.record.gold, rui.record.inv]).toEqual([70, 30, logs()]);
  expect([lia.last("auth")?.ok, ana.last("saved")?.ok]).toEqual([true, true]);
  expect(told()).toEqual([2, 2]);
  error.mockRestore();
});
