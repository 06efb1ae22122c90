import type { Road } from '../road';

const task: Road = async ({ base, open }) => {
  const { page: manager } = await open({ as: 'manager', lang: 'en' });
  await manager.goto(`${base}/manager`);
  await manager.getByRole('tab', { name: /^Order/ }).click();
  await manager.getByRole('button', { name: /^Late/ }).click();
  await manager
    .getByRole('button', { name: /Elşən Vəliyev/ })
    .first()
    .click();
  await manager.getByRole('button', { name: 'Assign to an agent' }).click();
  await manager.getByRole('radio', { name: 'Rəşad Həsənov' }).click();
  await manager.getByLabel('Note', { exact: true }).fill('Offer the new juices');
  await manager.getByRole('button', { name: 'Send' }).click();
  await manager.getByText('Not seen yet').waitFor();

  const { page: agent } = await open({ as: 'agent', lang: 'en' });
  await agent.goto(`${base}/notifications`);
  await agent.getByRole('button', { name: /Offer the new juices/ }).click();
  await agent.getByText("Manager's task").waitFor();
  await agent.getByText(/^Seen ·/).waitFor();

  await manager.reload();
  await manager.getByText(/^Seen ·/).waitFor();
};

export default { 'an agent is asked to call a late customer, and the manager sees that he has read it': task };
