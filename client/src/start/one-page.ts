import { arriving } from "../base/download";
import { NoAnswer } from "../base/in-time";
import type { Game } from "../game/types";
import { showPageNotice } from "../ui/screens/page-notice";

/**
 * Several pages may hold the same character: two tabs, or an old page that the Back button wakes. Only the one that
 * wrote last goes on saving.
 */
export function guardAgainstOtherPages(game: Game): void {
  game.onSlotLost = (text) => showPageNotice({ text, button: "Ver personagens salvos" });
  // Browsers tell the other pages at once. A page that slept hears of it when it wakes, or at its next save.
  addEventListener("storage", () => void game.keepsSlot());
  document.addEventListener("visibilitychange", () => {
    if (!document.hidden) game.keepsSlot();
  });
  addEventListener("pageshow", ({ persisted }) => {
    if (persisted && !game.keepsSlot()) location.reload();
  });
}

/** Whether the player has chosen his character, and waits for the game. */
let entering = false;

/**
 * Waits for a part of the program that nobody can play without. When the connection goes silent it says so, and waits on:
 * what arrives late is as good.
 */
export async function needed<T>(part: () => Promise<T>): Promise<T> {
  entering = true;
  let hide = () => {};
  try {
    const coming = part();
    return await arriving(coming).catch((error: unknown) => {
      if (!(error instanceof NoAnswer)) throw error;
      hide = showPageNotice({ text: "Uma parte do jogo demora a chegar. Verifique a conexão." });
      return coming;
    });
  } finally {
    entering = false;
    hide();
  }
}

/**
 * A part of the program that is fetched late may be gone: the site was updated while this page stood open. What fails
 * behind the title is asked for again when somebody enters: Safari breaks off files that the page before was loading.
 */
export function tellMissingParts(): void {
  addEventListener("vite:preloadError", () => {
    if (entering || window.__tessmar?.game)
      showPageNotice({ text: "Uma parte do jogo não pôde ser carregada. Talvez Tessmar tenha sido atualizado." });
  });
}
