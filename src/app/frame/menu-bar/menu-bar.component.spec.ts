import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { fireEvent, screen, waitFor } from '@testing-library/dom';
import type { ProjectDatabase } from '#bridge/db';
import { DatabaseBridgeService, NimbrelBridgeService, ReportBridgeService } from '../../state/bridge.ts';
import { SharedService } from '../../state/view/shared.service.ts';
import { Commands } from '../../commands/commands.ts';
import { provideCommandActions } from '../command-actions.ts';
import { MenuBarComponent } from './menu-bar.component.ts';

beforeEach(() => {
  const database: Partial<ProjectDatabase> = { getAllProjects: async () => [], getResultsGrid: async () => [] };
  const catalogue = {
    rows: [
      { id: '1', doc: { reportName: 'tier1MpoSummaryReportCsv', menuName: 'Tier1 MPO Summary Report CSV' } },
      { id: '2', doc: {} },
    ],
  };
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      provideCommandActions,
      { provide: DatabaseBridgeService, useValue: database },
      { provide: NimbrelBridgeService, useValue: { getInstances: async () => [] } },
      { provide: ReportBridgeService, useValue: { getReportsCatalog: async () => catalogue } },
    ],
  });
  TestBed.createComponent(MenuBarComponent);
});

it('offers its six menus, and says why a command is disabled', async () => {
  const titles = (await screen.findAllByRole('menuitem')).map(({ textContent }) => textContent?.trim());
  expect(titles).toEqual(['Project', 'Test Results', 'Reports', 'Utilities', 'Settings', 'Help']);

  fireEvent.click(screen.getByRole('menuitem', { name: 'Test Results' }));
  const reparse = await screen.findByRole('menuitem', { name: 'Refresh from source files' });
  expect(reparse.getAttribute('aria-disabled')).toBe('true');
  expect(TestBed.inject(Commands).whyDisabled('test-export-binaries')).toBe('Select at least one result first');
});

it('lists the reports of the catalogue', async () => {
  fireEvent.click(await screen.findByRole('menuitem', { name: 'Reports' }));
  await screen.findByRole('menuitem', { name: 'Tier 1 MPO Summary Report CSV' });
  screen.getByRole('menuitem', { name: 'Unknown Report' });
  expect(screen.queryByRole('menuitem', { name: 'Detailed Report CSV' })).toBeNull();
});

it('switches the layout, and has no switch while the details are maximised', async () => {
  const shared = TestBed.inject(SharedService);
  fireEvent.click(await screen.findByRole('button', { name: 'Side by side' }));
  expect(shared.selectedViewDirection()).toBe('horizontal');
  shared.isExpanded.set(true);
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Stacked' })).toBeNull());
});
