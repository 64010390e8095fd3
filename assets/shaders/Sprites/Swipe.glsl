// Shows a gesture: light that repeatedly runs along the picture, from left to right.
vec4 Surface() {
    float way = fract(_Time.x * 0.9) * 1.5 - 0.15, behind = way - Place(uv).x;
    float light = smoothstep(-0.12, 0.0, behind) * (1.0 - 0.75 * smoothstep(0.1, 0.7, behind));
    vec4 c = Picture(uv) * tint;
    return vec4(c.rgb * (0.3 + 0.7 * light), c.a);
}
