import { Component, computed, effect, ElementRef, inject, input, OnDestroy, output, viewChild } from '@angular/core';
import type { Chart, ChartConfiguration } from 'chart.js';
import { UserService } from '../../session/user/user.service';

interface Series {
  label: string;
  data: number[];
  /** Defaults to the theme's colours in turn. For a doughnut, an array with one colour for each part. */
  colour?: string | string[];
  /** The border colour, for bars and parts with a pale fill. */
  border?: string | string[];
  /** Fills the area under a line. */
  filled?: boolean;
}

export interface ChartData {
  /** "bars" are horizontal, which leaves room for the long names of people and projects. */
  kind: 'bar' | 'bars' | 'line' | 'doughnut';
  labels: string[];
  series: Series[];
  /** Stacks the series of a bar on top of each other. */
  stacked?: boolean;
  /** False if the page itself names the series. */
  legend?: boolean;
}

/** A chart in the theme's colours. Emits which bar, point or part the user taps. */
@Component({
  selector: 'app-chart',
  template: `<canvas #canvas role="img" [attr.aria-label]="label()" [attr.aria-description]="numbers()"></canvas>`,
  styles: `
    :host {
      display: block;
      position: relative;
      min-height: 220px;
      /* Stays light if a browser darkens pages by force, since that doesn't change the drawing on the canvas. */
      color-scheme: only light;
      background: var(--card);
    }
  `,
})
export class ChartComponent implements OnDestroy {
  private readonly user = inject(UserService);
  private readonly canvas = viewChild.required<ElementRef<HTMLCanvasElement>>('canvas');
  readonly data = input.required<ChartData>();
  /** Describes the chart to screen readers. */
  readonly label = input.required<string>();
  readonly picked = output<{ index: number; series: number }>();
  /** The chart's values, for people who can't see it. */
  protected readonly numbers = computed(() => {
    const { labels, series } = this.data();
    const listed = (data: number[]): string => data.flatMap((n, i) => (n ? `${labels[i]}: ${n}` : [])).join(', ');
    return series.map(({ label, data }) => `${label}. ${listed(data) || 'None'}`).join('. ');
  });

  private chart?: Chart;
  private newest?: ChartData;

  constructor() {
    effect(() => void this.draw(this.data()));
  }

  private async draw(data: ChartData): Promise<void> {
    this.newest = data;
    const { Chart } = await import('./chart-kit');
    // While the library was loading, newer data may have arrived, or the user may have left the page.
    if (this.newest !== data) return;
    this.chart?.destroy();
    this.chart = new Chart(this.canvas().nativeElement, this.configuration(data));
  }

  private configuration({ kind, labels, series, stacked = false, legend = true }: ChartData): ChartConfiguration {
    const { user } = this;
    const colours = [
      user.getprimclr(),
      user.getblueclr(),
      user.getgreenclr(),
      user.getsecclr(),
      user.getnormaltxtclr(),
    ];
    const round = kind === 'doughnut';
    const scale = { stacked, beginAtZero: true, grid: { color: '#e1e6ec' }, ticks: { precision: 0 } };
    return {
      type: kind === 'bars' ? 'bar' : kind,
      data: {
        labels,
        datasets: series.map(({ label, data, colour, border, filled = false }, i) => ({
          label,
          data,
          backgroundColor: colour ?? (round ? data.map((_, part) => colours[part % colours.length]) : colours[i % 5]),
          borderColor: border ?? (kind === 'line' ? (colour ?? colours[i % 5]) : undefined),
          borderWidth: border && !round && kind !== 'line' ? 1 : undefined,
          fill: filled,
          maxBarThickness: border ? 72 : 30,
        })),
      },
      options: {
        // Writes amounts with the same commas as the page does beside the chart.
        locale: 'en-IN',
        indexAxis: kind === 'bars' ? 'y' : 'x',
        maintainAspectRatio: false,
        animation: matchMedia('(prefers-reduced-motion: reduce)').matches ? false : { duration: 200 },
        scales: round ? {} : { x: scale, y: scale },
        plugins: { legend: { display: legend && (round || series.length > 1), position: 'bottom' } },
        // The points of a line are too small to tap, so the nearest one counts.
        interaction: { mode: 'nearest', intersect: kind !== 'line' },
        onClick: (_, [hit]) => hit && this.picked.emit({ index: hit.index, series: hit.datasetIndex }),
        onHover: ({ native }, hits) => {
          const canvas = native?.target as HTMLElement | null;
          if (canvas) canvas.style.cursor = hits.length ? 'pointer' : '';
        },
      },
    };
  }

  ngOnDestroy(): void {
    this.newest = undefined;
    this.chart?.destroy();
  }
}
