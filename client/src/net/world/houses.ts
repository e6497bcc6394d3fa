import { feature, lasting } from "../../base/feature";
import { DENIED, REFUSAL } from "../../base/text-colors";
import { buildHouse, type HouseBuild, type HouseOptions, removeHouse } from "../../world/houses/house";
import { HOUSE_TYPES, type HouseKind } from "../../world/houses/house-types";
import type { ServerHandlers } from "../handlers";

/** Houses of other players, which stand where the server says. Nobody but their owner opens their chests. */

interface Entry extends Partial<Omit<HouseOptions, "type">> {
  id: string | number;
  type?: string;
}

const OWNER_MOST = 16;

export const remoteHouseOps = feature({
  /** By the server's id, each as it was told. */
  remoteHouses: lasting(() => new Map<string | number, { h: HouseOptions; built: HouseBuild }>()),

  onHouses(list: readonly Entry[]): void {
    const { remoteHouses, scene, world } = this;
    // A game that nobody looks at has nothing to build with.
    if (!world.M) return;
    const listed = new Set<string | number>();
    for (const { id, type, x, z, ry, owner } of list) {
      if (!type || !HOUSE_TYPES[type] || x === undefined || z === undefined || ry === undefined) continue;
      listed.add(id);
      const h: HouseOptions = { type: type as HouseKind, x, z, ry, owner: (owner || "Casa").slice(0, OWNER_MOST) };
      const old = remoteHouses.get(id);
      if (old && JSON.stringify(old.h) === JSON.stringify(h)) continue;
      removeHouse(scene, old?.built);
      remoteHouses.set(id, { h, built: buildHouse(scene, world, h) });
    }
    this.dropHouses(listed);
  },

  /** Takes the houses away, obstacles and all, but for some. */
  dropHouses(but: ReadonlySet<string | number> = new Set()): void {
    for (const [id, { built }] of this.remoteHouses) {
      if (but.has(id)) continue;
      removeHouse(this.scene, built);
      this.remoteHouses.delete(id);
    }
  },
});

export const houseHandlers: ServerHandlers = {
  houses(game, { l }) {
    game.onHouses(l);
  },

  herr(game, { err }) {
    game.ui.log(err, DENIED);
    game.sound.play("fail");
  },

  hconflict(game, { owner = "outro jogador" }) {
    game.ui.log(
      `Sua casa ocupa um lote que o servidor já deu a ${owner}: só você a vê. Esvazie o baú, desmonte a casa e construa em outro lugar.`,
      REFUSAL,
    );
  },
};
