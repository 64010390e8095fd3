// The light in a gap of the ground: flames of small squares. They end below the edge, so that a platform over the gap doesn't look
// burning. across.y is the depth below the edge in units. across.x grows from 0 at the top of the light to 1 at the edge.
uniform float _GroundWay;           // distance that the ground has scrolled
uniform vec4 _Deep = vec4(0.016, 0.027, 0.051, 1.0);
uniform vec4 _Pit = vec4(1.0, 0.18, 0.37, 1.0);

vec4 Surface() {
    vec2 place = vec2(position.x + _GroundWay, across.y), square = floor(place * 5.0);
    float time = _Time.x * 5.0 + Random(vec2(square.x, 3.0));
    float lick = mix(Random(vec2(square.x, floor(time))), Random(vec2(square.x, floor(time) + 1.0)), fract(time));
    float wave = sin(square.x * 0.55 + _Time.x * 2.0) * sin(square.x * 0.23 - _Time.x * 1.3);
    float below = square.y / 5.0 - 0.7 + 0.35 * lick + 0.25 * wave;               // depth below the tip of this flame
    if (below < 0.0) {
        float haze = clamp(across.x, 0.0, 1.0);
        return vec4(mix(_Deep.rgb, _Pit.rgb, 0.3 + 0.15 * min(place.y, 1.0)), place.y > 0.0 ? 1.0 : haze * haze * 0.5);
    }
    float ember = step(0.9, Random(vec2(square.x, floor(square.y + _Time.x * 7.0))));
    float heat = 0.32 + 0.55 * exp(-below * 0.9) + 0.1 * ember;
    return vec4(mix(_Deep.rgb, _Pit.rgb, heat) + 0.35 * exp(-below * 5.0), 1.0);
}
