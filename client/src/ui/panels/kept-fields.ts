/** What the player typed or chose in a panel, while the panel is written anew under his hands. */

type Field = HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement;

const isTick = (field: Field): field is HTMLInputElement =>
  field instanceof HTMLInputElement && (field.type === "checkbox" || field.type === "radio");

function isChanged(field: Field): boolean {
  if (isTick(field)) return field.checked !== field.defaultChecked;
  if (!(field instanceof HTMLSelectElement)) return field.value !== field.defaultValue;
  const first = [...field.options].findIndex((option) => option.defaultSelected);
  return field.selectedIndex !== Math.max(0, first);
}

const fieldsOf = (root: ParentNode): NodeListOf<Field> => root.querySelectorAll("input[id], textarea[id], select[id]");

/** Remembers changed fields and the focus. The answer puts them back into the new body, by id. */
export function keepFields(root: HTMLElement): () => void {
  const changed = new Map<string, string | boolean>();
  for (const field of fieldsOf(root))
    if (isChanged(field)) changed.set(field.id, isTick(field) ? field.checked : field.value);
  const active = root.contains(document.activeElement) ? (document.activeElement as Field) : null;
  const selection = active && "selectionStart" in active ? [active.selectionStart, active.selectionEnd] : null;

  return () => {
    for (const field of fieldsOf(root)) {
      const value = changed.get(field.id);
      if (typeof value === "boolean") {
        (field as HTMLInputElement).checked = value;
      } else if (value !== undefined) {
        field.value = value;
        // Prices and sums beside a field follow what is typed.
        field.dispatchEvent(new Event("input", { bubbles: true }));
      }
      if (!active?.id || field.id !== active.id) continue;
      field.focus({ preventScroll: true });
      const [start, end] = selection ?? [];
      if (typeof start === "number" && "setSelectionRange" in field) field.setSelectionRange(start, end ?? start);
    }
  };
}
