// The shadow of a picture, with light along its edge.
uniform vec4 _FillColor = vec4(0.03, 0.06, 0.11, 1.0);
uniform vec4 _RimColor = vec4(0.18, 0.95, 0.88, 1.0);
uniform float _RimWidth = 3.0;      // in the picture's own units

float AlphaAt(vec2 place) { return place == clamp(place, 0.0, 1.0) ? RawAt(place).a : 0.0; }

vec4 Surface() {
    vec2 place = Place(uv), step = _RimWidth / _Area.zw;
    float inside = 1.0;
    for (int i = 0; i < 8; i++) {
        float turn = float(i) * 0.7854;
        inside = min(inside, AlphaAt(place + step * vec2(cos(turn), sin(turn))));
    }
    float shape = AlphaAt(place);
    vec4 c = mix(_RimColor, _FillColor, inside);
    return vec4(c.rgb * tint.rgb, c.a * shape * tint.a);
}
