// Flickering stripes on a dark background, with glowing edges. At an intensity of 1 they hide everything behind them.
uniform float _TimeParam;           // seconds
uniform float _Intensity;
uniform vec4 _Color;
uniform float _Alpha = 1.0;

vec4 Surface() {
    float beat = floor(_TimeParam * 18.0), rows = 36.0;
    float stripe = floor(across.y * rows), torn = Random(vec2(stripe, beat));
    float covered = step(1.0 - _Intensity, 0.02 + 0.98 * mix(torn, Random(vec2(stripe, 1.0)), 0.6));
    if (_Intensity >= 1.0) covered = 1.0;
    float edge = smoothstep(0.7, 1.0, abs(fract(across.y * rows) - 0.5) * 2.0) * step(0.72, torn);
    vec3 light = _Color.rgb * (edge + 0.06 * torn);
    return vec4(vec3(0.01, 0.02, 0.05) + light, covered * _Alpha);
}
