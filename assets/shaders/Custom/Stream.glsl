// A line with moving arrowheads, which shows the direction of a path.
uniform float _Speed = 7.0;         // in widths of the line a second
uniform float _Apart = 2.6;         // distance between arrowheads, in widths of the line

vec4 Surface() {
    float side = abs(across.y * 2.0 - 1.0);
    float way = fract((uv.x - _Time.x * _Speed + side * 0.5) / _Apart);   // `side` bends them to arrowheads
    float packet = smoothstep(0.0, 0.05, way) * (1.0 - smoothstep(0.2, 0.42, way)) * step(side, 0.85);
    float core = exp(-side * side * 9.0);
    float ends = smoothstep(0.0, 0.08, across.x) * smoothstep(0.0, 0.08, 1.0 - across.x);
    return vec4(mix(tint.rgb, vec3(1.0), 0.4 * packet), tint.a * ends * (0.22 * core + 0.85 * packet));
}
