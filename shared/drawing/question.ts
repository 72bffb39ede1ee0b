/** The city's pages ask in the game's looks: each has a dialog `#question` with its picture and its buttons. */
export function agrees(text: string): Promise<boolean> {
  const dialog = document.querySelector<HTMLDialogElement>('#question')!;
  dialog.querySelector('p')!.textContent = text;
  dialog.returnValue = '';
  dialog.showModal();
  return new Promise((resolve) => {
    dialog.addEventListener('close', () => resolve(dialog.returnValue === 'yes'), { once: true });
  });
}
