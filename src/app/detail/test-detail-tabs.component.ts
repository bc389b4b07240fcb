import { Component } from '@angular/core';

/** What the selected results hold. */
@Component({ selector: 'app-test-detail-tabs', template: '' })
export class TestDetailTabsComponent {}
