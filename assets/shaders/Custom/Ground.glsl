// The ground: one picture that runs on from segment to segment, lit from the edge and lost in the dark further down.
// uv.y counts pictures from above, and begins below 0 as the block is some of them high. What is tinted dark is the wall of a gap.
#pragma keywords _PULSE_ON
uniform float _GroundWay;           // how far the ground has moved
uniform float _Width = 20.48;       // of the picture
uniform float _Height = 3.0;        // of the block, in pictures
uniform vec4 _Edge = vec4(0.18, 0.95, 0.88, 1.0);
uniform vec4 _Deep = vec4(0.016, 0.027, 0.051, 1.0);
uniform vec4 _Pulse = vec4(0.0);    // runs along what is copper in the picture
uniform vec4 _Pit = vec4(1.0, 0.18, 0.37, 1.0);

vec4 Surface() {
    bool wall = tint.r < 0.9;
    float way = position.x + _GroundWay, depth = wall ? 1.0 - uv.y : uv.y + _Height - 1.0;
    vec3 c = texture(_MainTex, vec2(way / _Width, uv.y)).rgb * tint.rgb;
#ifdef _PULSE_ON
    float row = floor(depth * 9.0), pulse = fract(way / 26.0 + 0.37 * row - _Time.x * (0.3 + 0.1 * fract(row * 0.618)));
    c += _Pulse.rgb * (clamp((c.r - c.b) * 8.0 - 2.4, 0.0, 1.0) * pow(pulse, 14.0));
#endif
    float dark = clamp(depth * 1.05 - 0.1, 0.0, 1.0), light = 0.22 * exp(-depth * 14.0);
    dark *= dark * (3.0 - 2.0 * dark) * _Deep.a;
    if (wall) {
        float glow = clamp(depth * 3.3, 0.0, 1.0) * (1.0 - 0.7 * smoothstep(0.4, 1.6, depth));   // of the pit, strongest where every screen shows it
        light = 0.3 * exp(-depth * 5.0) * (0.3 + exp(-uv.x * 12.0));
        return vec4(c + dark * (_Deep.rgb - c) + _Edge.rgb * light + _Pit.rgb * (0.25 * glow * _Deep.a), 1.0);
    }
    c += dark * (_Deep.rgb - c) + _Edge.rgb * light;
    float lip = clamp(2.3 - depth * 167.0, 0.0, 1.0);     // shows when the road lies above the eye
    return vec4(c + lip * (_Edge.rgb * 0.9 + 0.1 - c), 1.0);
}
