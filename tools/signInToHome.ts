import type { Page } from 'playwright-core';

/** Opens the client as one of the demo people, and skips the tour. */
export async function signInToHome(page: Page, origin: string, userName: string): Promise<void> {
  await page.goto(origin);
  await page.getByLabel('Username').fill(userName);
  await page.getByLabel('Password', { exact: true }).fill('porchlight');
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: 'Skip tour' }).click();
}
