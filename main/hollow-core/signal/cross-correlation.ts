/** The most samples that both inputs may have together. More would take seconds and gigabytes. */
const MAX_XCORR_SAMPLES = 1_000_000;

/**
 * Returns the sum of `a[m + lag] * b[m]` for every lag, beginning with `1 - b.length`. The lag with the highest sum
 * is the distance by which `b` has to be moved to match `a`. The result is empty for an empty or an oversized input.
 */
export function xcorrFull(a: Float64Array, b: Float64Array): Float64Array {
  if (!a.length || !b.length) return new Float64Array();
  if (a.length + b.length > MAX_XCORR_SAMPLES) {
    console.warn(`xcorrFull: input too large (${a.length}+${b.length} samples), returning empty`);
    return new Float64Array();
  }
  const lags = a.length + b.length - 1;
  const size = 2 ** Math.ceil(Math.log2(lags));

  // One transform does both: a is the real part, b the imaginary one.
  const re = new Float64Array(size);
  const im = new Float64Array(size);
  re.set(a);
  im.set(b);
  fftInPlace(re, im);
  const productRe = new Float64Array(size);
  const productIm = new Float64Array(size);
  for (let i = 0; i < size; i++) {
    const j = (size - i) & (size - 1);
    const aRe = (re[i]! + re[j]!) / 2;
    const aIm = (im[i]! - im[j]!) / 2;
    const bRe = (im[i]! + im[j]!) / 2;
    const bIm = (re[j]! - re[i]!) / 2;
    // The correlation is the inverse transform of `a` times the conjugate of `b`. With the conjugate of this product,
    // the forward transform returns the same real values.
    productRe[i] = aRe * bRe + aIm * bIm;
    productIm[i] = aRe * bIm - aIm * bRe;
  }
  fftInPlace(productRe, productIm);
  return Float64Array.from({ length: lags }, (_, k) => {
    const lag = k - (b.length - 1);
    return productRe[lag < 0 ? size + lag : lag]! / size;
  });
}

/** Forward Fourier transform without scaling. The length must be a power of two. */
function fftInPlace(re: Float64Array, im: Float64Array): void {
  const size = re.length;
  for (let i = 1, j = 0; i < size; i++) {
    let bit = size >> 1;
    for (; j & bit; bit >>= 1) j ^= bit;
    j ^= bit;
    if (i >= j) continue;
    const reAtI = re[i]!;
    const imAtI = im[i]!;
    re[i] = re[j]!;
    im[i] = im[j]!;
    re[j] = reAtI;
    im[j] = imAtI;
  }
  const cos = new Float64Array(size / 2);
  const sin = new Float64Array(size / 2);
  for (let k = 0; k < size / 2; k++) {
    cos[k] = Math.cos((2 * Math.PI * k) / size);
    sin[k] = -Math.sin((2 * Math.PI * k) / size);
  }
  for (let half = 1; half < size; half *= 2) {
    const step = size / (2 * half);
    for (let start = 0; start < size; start += 2 * half) {
      for (let k = 0; k < half; k++) {
        const even = start + k;
        const odd = even + half;
        const c = cos[k * step]!;
        const s = sin[k * step]!;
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
