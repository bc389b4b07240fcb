import { Component } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { MatDialogModule } from '@angular/material/dialog';
import { DialogHeadingDirective } from '#kit/dialog/dialog-heading.directive';

/** Explains how the bulk merge finds its pairs. */
@Component({
  selector: 'app-auto-match-help',
  imports: [DialogHeadingDirective, MatButtonModule, MatDialogModule],
  template: `
    <h2 kitDialogHeading i18n>Auto-Match Help</h2>
    <mat-dialog-content>
      <p class="warning" i18n>⚠ Auto-match is still in beta.</p>
      <h3 i18n>How matching works</h3>
      <p i18n>
        Files are first filtered so that only traces with identical wavelength, pulse width, and resolution are
        considered as potential pairs. Within those candidates, each pair is scored on three factors:
      </p>
      <ul>
        <li i18n>
          <b>HCF fiber length proximity (60%)</b> — pairs whose measured HCF lengths are within ~20% of each other score
          highest. This is the strongest signal that two traces are the forward and reverse sweeps of the same fiber.
        </li>
        <li i18n>
          <b>Filename similarity (30%)</b> — tokens at the beginning of the filename carry more weight than tokens at
          the end, so a shared cable or span identifier near the front of the name will strongly boost the score.
        </li>
        <li i18n>
          <b>Opposite direction (10%)</b> — if the direction fields differ (e.g. AB vs BA) a small bonus is applied.
        </li>
      </ul>
      <p i18n>
        Each file can only appear in one pair. The algorithm always picks the highest-scoring candidate first, then
        moves on to the next unmatched files.
      </p>
      <h3 i18n>Tips for better matching</h3>
      <ul>
        <li i18n>
          Put the cable or span identifier at the <b>start</b> of the filename — early tokens carry more weight (e.g.
          <i>Span5_1550_FWD.sor</i> rather than <i>FWD_1550_Span5.sor</i>).
        </li>
        <li i18n>
          Use a consistent, clear direction indicator such as <b>OE / EO</b> or <b>AB / BA</b> so the direction bonus is
          applied.
        </li>
        <li i18n>
          Keep forward and reverse filenames as similar as possible — ideally differing only in the direction token
          (e.g. <i>CableA_OE.sor</i> and <i>CableA_EO.sor</i>).
        </li>
        <li i18n>
          Avoid purely numeric suffixes to distinguish directions (e.g. <i>trace1.sor</i> / <i>trace2.sor</i>) — there
          is no directional signal and all files look equally similar, making it harder to find the correct pair.
        </li>
      </ul>
    </mat-dialog-content>
    <mat-dialog-actions align="end">
      <button matButton="filled" type="button" mat-dialog-close cdkFocusInitial i18n>Close</button>
    </mat-dialog-actions>
  `,
  styles: `
    h3 {
      margin: var(--lum-4) 0 var(--lum-1);
      font: var(--lum-body);
      font-weight: 600;
    }
    p,
    ul {
      margin: 0 0 var(--lum-2);
    }
    .warning {
      color: var(--lum-marginal);
    }
  `,
})
export class AutoMatchHelpComponent {}
