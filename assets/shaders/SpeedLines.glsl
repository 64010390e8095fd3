// Streaks that move to the left, above and below the road.
uniform float _Rows = 76.0;
uniform vec2 _Clear = vec2(0.2, 0.72);  // range of heights without streaks

vec4 Surface() {
    float row = floor(across.y * _Rows), dice = Random(vec2(row, 3.7));
    float free = smoothstep(0.0, 0.16, max(_Clear.x - across.y, across.y - _Clear.y));
    float along = fract(across.x * (0.5 + dice) + _Time.y * (2.5 + 2.0 * dice) + dice * 17.0);
    float streak = smoothstep(0.55, 0.62, along) * (1.0 - smoothstep(0.62, 1.0, along)) * step(0.45, Random(vec2(row, 9.1)));
    float thin = 1.0 - smoothstep(0.1, 0.5, abs(fract(across.y * _Rows) - 0.5));
    return vec4(tint.rgb, tint.a * streak * thin * free);
}
