/*
 * Draws the server, account and newcomer-protection column of the settings and wires its buttons.
 * The markup is built from the state of game.net at that moment, and the handlers read the fields
 * back by id when pressed. Connecting stores the address, hands it to onConnect and redraws a
 * little later, since the outcome is not known at once. Logging in may first have to move to
 * another server, and then it ends in that same connect step.
 */
import { readStored, writeStored } from "../../../base/storage";
import { escapeHtml } from "../../../base/text";
import { FAILURE } from "../../../base/text-colors";
import { YOUNG_LIMITS } from "../../../net/rules/young-limits";
import { onClick, query } from "../../dom";
import { hudFeature } from "../../hud/feature";
import { defaultServerUrl, SERVER_KEY } from "../../screens/server-address";

/** After so many milliseconds a new connection has said how it went. */
const OUTCOME_MS = 1200;

/** The column of the settings about playing together: the server, the account, the protection of newcomers. */
export const accountPanelOps = hudFeature({
  htmlAccount(): string {
    const { game } = this;
    const net = game?.net;
    const online = !!net?.connected;
    // An address stored as empty counts as none, so the field then shows the default again.
    const stored = readStored(SERVER_KEY) || defaultServerUrl();
    const near = game?.remotes.size ?? 0;
    // diviviN counts the player too, hence the one taken off: 5 gives 4 others, 1 gives 0. While
    // it is still 0, the number of remotes nearby stands in for it.
    const others = game && game.diviviN > 0 ? Math.max(0, game.diviviN - 1) : near;
    const status = online
      ? `<i class="on"></i>conectado (${others} ${others === 1 ? "outro" : "outros"} online, ${near} por perto)`
      : "<i></i>offline";
    return (
      `<label class="tfield wide"><span>Servidor</span><input type="text" id="seturl" inputmode="url" autocomplete="off" spellcheck="false" placeholder="ws://192.168.0.10:7777" value="${escapeHtml(stored)}"></label>` +
      `<div class="btns"><button type="button" class="btn" id="setconn">${online ? "Reconectar" : "Conectar"}</button>` +
      `<button type="button" class="btn" id="setdisc">Desconectar</button></div><p class="muted netline">Status: ${status}</p>` +
      `<h4>Conta no servidor</h4>${this.loginHtml()}${this.protectedHtml()}`
    );
  },

  loginHtml(): string {
    const { game } = this;
    const account = game?.net?.account;
    // A named account gets only the logout button; the two fields and their buttons are drawn only
    // without one, so bindAccount must cope with either set missing.
    if (account)
      return (
        `<p>Conta <b>${escapeHtml(account)}</b> — ${escapeHtml(game?.state.name)} fica salv${game?.o} no servidor (a cada 30 s e ao sair).</p>` +
        `<div class="btns"><button type="button" class="btn" id="setlogout">Sair da conta</button></div>`
      );
    return (
      `<label class="tfield wide"><span>Conta</span><input type="text" id="setuser" maxlength="16" autocomplete="username" autocapitalize="none" spellcheck="false" placeholder="nome da conta"></label>` +
      `<label class="tfield wide"><span>Senha</span><input type="password" id="setpass" maxlength="72" autocomplete="current-password" placeholder="mín. 6 caracteres"></label>` +
      `<div class="btns"><button type="button" class="btn main" id="setlogin">Entrar</button><button type="button" class="btn" id="setreg">Criar conta</button></div>` +
      `<p class="muted small">Opcional. Ao entrar, o personagem da conta substitui o deste aparelho (o atual fica guardado como cópia). Conta nova recebe o personagem atual.</p>`
    );
  },

  protectedHtml(): string {
    const { game } = this;
    // Both conditions are needed: offline the block vanishes even if young is still set.
    if (!game?.young || !game.net?.connected) return "";
    return (
      `<h4>Protegido</h4><p>Jogadores não atacam você, e você não ataca jogadores, até ${YOUNG_LIMITS.hours} h de jogo ou ${YOUNG_LIMITS.skills} pontos de skill somados. Entrar na área vermelha encerra o status.</p>` +
      `<div class="btns"><button type="button" class="btn danger" id="setyoung">Abrir mão do status de Protegido</button></div>`
    );
  },

  bindAccount(panel: HTMLElement): void {
    const { game } = this;
    const net = game?.net;
    const field = (id: string): HTMLInputElement | null => query<HTMLInputElement>(`#${id}`, panel);
    const address = (): string => field("seturl")?.value.trim() ?? "";
    const connect = (url: string): void => {
      writeStored(SERVER_KEY, url);
      this.onConnect?.(url);
      // The handler returns before the connection is settled, so the status line is drawn again
      // after the wait. By then the player may have opened another panel, which must not be
      // redrawn from here.
      setTimeout(() => {
        if (this.panelMode === "settings") this.renderPanel();
      }, OUTCOME_MS);
    };
    onClick(panel, "#setconn", () => connect(address()));
    onClick(panel, "#setdisc", () => {
      net?.close?.();
      this.renderPanel();
    });
    onClick(panel, "#setlogout", () => {
      // The save comes before the logout, while the session still belongs to the account.
      game?.netSave(true);
      net?.logout?.();
      this.renderPanel();
    });
    const enter = (kind: "login" | "register"): void => {
      const url = address();
      const [user, pass] = [field("setuser"), field("setpass")];
      if (!url) {
        this.log("Informe o servidor para usar uma conta.", FAILURE);
        return;
      }
      // The typed address is put through net.address before it is compared, so another spelling of
      // the current server need not count as a different one; without a result the raw text is
      // compared. Being offline counts as elsewhere too.
      const elsewhere = !net?.connected || (net.address?.(url) ?? url) !== net.url;
      if (elsewhere) net?.close?.(true);
      // The order matters when the server changes: the old connection is closed, the credentials
      // are handed over along with the target url, and only then does connect open the new one. On
      // the current server this call is all there is.
      net?.auth?.(kind, user?.value ?? "", pass?.value ?? "", url);
      // The password does not stay in the field after it was handed over, whatever the answer will
      // be.
      if (pass) pass.value = "";
      if (elsewhere) connect(url);
    };
    onClick(panel, "#setlogin", () => enter("login"));
    onClick(panel, "#setreg", () => enter("register"));
    // Nothing is given up by this tap: it opens a panel of its own for that.
    onClick(panel, "#setyoung", () => this.openPanel("young", "opt"));
  },
});
