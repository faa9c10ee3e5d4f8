/*
 * Shared shortcuts for the watching tests; tabs and menu items match by exact name, so "Next"
 * finds nothing longer.
 */
import { button, type Page } from '../app';

export const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true });
export const choose = (page: Page, name: string) => page.getByRole('menuitem', { name, exact: true }).click();
export const openDesk = (page: Page) => tab(page, 'Vozez Izir').click();
export const back = (page: Page) => button(page, 'Back').click();
