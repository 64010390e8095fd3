// The ground: one picture that runs on from segment to segment, lit from the edge and lost in the dark further down.
// uv.y counts pictures from above, and begins below 0 as the block is some of them high. What is tinted dark is the wall of a gap,
// and what is tinted red the light that comes up behind it.
uniform float _GroundWay;           // how far the ground has moved
uniform float _Width = 20.48;       // of the picture
uniform float _Height = 3.0;        // of the block, in pictures
uniform vec4 _Edge = vec4(0.18, 0.95, 0.88, 1.0);
uniform vec4 _Deep = vec4(0.016, 0.027, 0.051, 1.0);
uniform vec4 _Pulse = vec4(0.0);    // runs along what is copper in the picture
uniform vec4 _Pit = vec4(1.0, 0.18, 0.37, 1.0);

// Flames in small squares. They end below the edge, so that nobody takes what leads over them for fire.
vec4 Fire(vec2 place) {                                   // in units, downwards from the edge
    vec2 square = floor(place * 5.0);
    float time = _Time.x * 5.0 + Random(vec2(square.x, 3.0));
    float lick = mix(Random(vec2(square.x, floor(time))), Random(vec2(square.x, floor(time) + 1.0)), fract(time));
    float wave = sin(square.x * 0.55 + _Time.x * 2.0) * sin(square.x * 0.23 - _Time.x * 1.3);
    float below = square.y / 5.0 - 0.7 + 0.35 * lick + 0.25 * wave;               // the tip of this flame
    if (below < 0.0) {
        float haze = clamp(1.0 + place.y / 1.5, 0.0, 1.0);
        return vec4(mix(_Deep.rgb, _Pit.rgb, 0.3 + 0.15 * min(place.y, 1.0)), place.y > 0.0 ? 1.0 : haze * haze * 0.5);
    }
    float ember = step(0.9, Random(vec2(square.x, floor(square.y + _Time.x * 7.0))));
    float heat = 0.32 + 0.55 * exp(-below * 0.9) + 0.1 * ember;
    return vec4(mix(_Deep.rgb, _Pit.rgb, heat) + 0.35 * exp(-below * 5.0), 1.0);
}

vec4 Surface() {
    bool wall = tint.r < 0.9, pit = tint.r > tint.g;
    float depth = wall || pit ? 1.0 - uv.y : uv.y + _Height - 1.0;
    float glow = 1.0 - 0.7 * smoothstep(0.4, 1.6, depth); // of the pit, strongest where every screen shows it
    if (pit) return Fire(vec2(position.x + _GroundWay, depth * 5.12));
    glow *= smoothstep(0.0, 0.3, depth);
    vec3 c = texture(_MainTex, vec2((position.x + _GroundWay) / _Width, uv.y)).rgb * tint.rgb;
    if (_Pulse.a > 0.0) {
        float row = floor(depth * 9.0), pulse = fract((position.x + _GroundWay) / 26.0 + 0.37 * row - _Time.x * (0.3 + 0.1 * Random(vec2(row, 2.0))));
        c += _Pulse.rgb * smoothstep(0.3, 0.42, c.r - c.b) * pow(pulse, 14.0);
    }
    float light = 0.22 * exp(-depth * 14.0);
    if (wall) light = 0.3 * exp(-depth * 5.0) * (0.3 + exp(-uv.x * 12.0));
    c = mix(c, _Deep.rgb, smoothstep(0.1, 1.05, depth) * _Deep.a) + _Edge.rgb * light;
    if (wall) c += _Pit.rgb * 0.25 * glow * _Deep.a;
    else c = mix(c, _Edge.rgb * 0.9 + 0.1, 1.0 - smoothstep(0.008, 0.014, depth));   // a lip that shows when the road lies above the eye
    return vec4(c, 1.0);
}
