// Displaces stripes of a picture randomly, while _GlitchOn is 1.
uniform float _GlitchOn;

vec4 Surface() {
    vec2 place = Place(uv);
    float beat = floor(_Time.y * 20.0), stripe = floor(place.y * 8.0);
    float torn = _GlitchOn * step(0.4, Random(vec2(beat, stripe)));
    place.x += torn * (Random(vec2(stripe, beat)) - 0.5) * 0.7;
    vec4 c = PictureAt(place) * tint;
    c.rgb = mix(c.rgb, vec3(1.0, 0.18, 0.37), torn * step(0.5, Random(vec2(stripe + 3.0, beat))));
    c.a *= step(0.0, place.x) * step(place.x, 1.0);
    return c;
}
