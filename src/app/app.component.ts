import { Component } from '@angular/core';

@Component({ selector: 'app-root', template: `<h1>Lumatrace</h1>` })
export class AppComponent {}
