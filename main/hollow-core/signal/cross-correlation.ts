/** Together; more would take seconds and gigabytes. */
const MAX_XCORR_SAMPLES = 1_000_000;

/**
 * The sum of `a[m + lag] * b[m]` for every lag, from `1 - b.length` on: its highest value tells how far `a` has to be
 * moved to lie on `b`. Empty for an empty or an oversized input.
 */
export function xcorrFull(a: Float64Array, b: Float64Array): Float64Array {
  if (!a.length || !b.length) return new Float64Array();
  if (a.length + b.length > MAX_XCORR_SAMPLES) {
    console.warn(`xcorrFull: input too large (${a.length}+${b.length} samples), returning empty`);
    return new Float64Array();
  }
  const lags = a.length + b.length - 1;
  const size = 2 ** Math.ceil(Math.log2(lags));

  // One transform serves both: a as the real part, b as the imaginary one.
  const [re, im] = [new Float64Array(size), new Float64Array(size)];
  re.set(a);
  im.set(b);
  fftInPlace(re, im);
  const [productRe, productIm] = [new Float64Array(size), new Float64Array(size)];
  for (let i = 0; i < size; i++) {
    const j = (size - i) & (size - 1);
    const [aRe, aIm] = [(re[i]! + re[j]!) / 2, (im[i]! - im[j]!) / 2];
    const [bRe, bIm] = [(im[i]! + im[j]!) / 2, (re[j]! - re[i]!) / 2];
    productRe[i] = aRe * bRe + aIm * bIm; // a times the conjugate of b,
    productIm[i] = aRe * bIm - aIm * bRe; // conjugated for the way back
  }
  fftInPlace(productRe, productIm);
  return Float64Array.from({ length: lags }, (_, k) => {
    const lag = k - (b.length - 1);
    return productRe[lag < 0 ? size + lag : lag]! / size;
  });
}

/** Forward and unscaled; the length is a power of two. */
function fftInPlace(re: Float64Array, im: Float64Array): void {
  const size = re.length;
  for (let i = 1, j = 0; i < size; i++) {
    let bit = size >> 1;
    for (; j & bit; bit >>= 1) j ^= bit;
    j ^= bit;
    if (i >= j) continue;
    [re[i], re[j]] = [re[j]!, re[i]!];
    [im[i], im[j]] = [im[j]!, im[i]!];
  }
  const [cos, sin] = [new Float64Array(size / 2), new Float64Array(size / 2)];
  for (let k = 0; k < size / 2; k++) {
    cos[k] = Math.cos((2 * Math.PI * k) / size);
    sin[k] = -Math.sin((2 * Math.PI * k) / size);
  }
  for (let half = 1; half < size; half *= 2) {
    const turn = size / (2 * half);
    for (let start = 0; start < size; start += 2 * half) {
      for (let k = 0; k < half; k++) {
        const [even, odd] = [start + k, start + k + half];
        const [c, s] = [cos[k * turn]!, sin[k * turn]!];
        const vRe = re[odd]! * c - im[odd]! * s;
        const vIm = re[odd]! * s + im[odd]! * c;
        re[odd] = re[even]! - vRe;
        im[odd] = im[even]! - vIm;
        re[even]! += vRe;
        im[even]! += vIm;
      }
    }
  }
}
