/*
 * Draws the chat panel and sends what is typed in it. The placeholder tells whether a server is
 * connected; binding fills the history first, then hands it to keepAtEnd and wires the form.
 */
import { CHAT_MAX } from "../../../net/rules/messages";
import { query } from "../../dom";
import { hudFeature } from "../../hud/feature";
import { keepAtEnd } from "../../hud/message-log";

export const chatPanelOps = hudFeature({
  htmlChat(): string {
    const hint = this.game?.net?.connected
      ? "Mensagem para todos…"
      : "Offline — conecte-se a um servidor nas configurações";
    return (
      `<div id="chathist"></div><form id="chatform">` +
      `<input type="text" id="chatinput" maxlength="${CHAT_MAX}" autocomplete="off" enterkeyhint="send" placeholder="${hint}">` +
      `<button type="submit" class="btn">Enviar</button></form>`
    );
  },

  bindChat(panel: HTMLElement): void {
    this.renderChatHistory();
    const history = query("#chathist", panel);
    if (history) keepAtEnd(history);
    const form = query<HTMLFormElement>("#chatform", panel);
    const input = query<HTMLInputElement>("#chatinput", panel);
    if (!form || !input) return;
    form.onsubmit = (event) => {
      // Without this the browser would submit the form itself and load the page anew, ending the
      // running game.
      event.preventDefault();
      const text = input.value;
      input.value = "";
      // The text was read before the field was emptied, so the line goes out whole.
      this.game?.sendChat(text);
      // The line itself may have opened another panel.
      if (this.panelMode === "chat") this.closePanel();
    };
  },
});
