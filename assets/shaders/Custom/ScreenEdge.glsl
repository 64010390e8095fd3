// A glow along the edges of the screen, independent of the shape that is drawn.
vec4 Surface() {
    vec2 at = abs(gl_FragCoord.xy / _Screen.xy * 2.0 - 1.0);
    float edge = max(smoothstep(0.7, 1.05, at.x), smoothstep(0.55, 1.1, at.y));
    return vec4(tint.rgb, tint.a * edge * edge);
}
