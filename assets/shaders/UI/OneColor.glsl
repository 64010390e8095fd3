// Draws a picture in a single colour, the tint: bright parts are opaque, whatever their colour, and dark ones see-through.
vec4 Surface() {
    vec4 c = Picture(uv);
    return vec4(tint.rgb, tint.a * c.a * max(c.r, max(c.g, c.b)));
}
