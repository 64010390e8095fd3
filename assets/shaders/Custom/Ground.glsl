// The ground: a picture that continues across segments, with light along the upper edge, and darker further down.
// uv.y is the vertical position in pictures, 1 at the lower end. Vertices with a dark tint belong to the wall of a gap, where uv.y
// is 1 at the upper end.
#pragma keywords _PULSE_ON
uniform float _GroundWay;           // distance that the ground has scrolled
uniform float _Width = 20.48;       // width of the picture in units
uniform float _Height = 8.0;        // height of the ground in pictures
uniform vec4 _Edge = vec4(0.18, 0.95, 0.88, 1.0);
uniform vec4 _Deep = vec4(0.016, 0.027, 0.051, 1.0);
uniform vec4 _Pulse = vec4(0.0);    // colour of the pulses that run along copper in the picture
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
        float glow = clamp(depth * 3.3, 0.0, 1.0) * (1.0 - 0.7 * smoothstep(0.4, 1.6, depth));   // light from the gap, strongest where it is visible on every screen
        light = 0.3 * exp(-depth * 5.0) * (0.3 + exp(-uv.x * 12.0));
        return vec4(c + dark * (_Deep.rgb - c) + _Edge.rgb * light + _Pit.rgb * (0.25 * glow * _Deep.a), 1.0);
    }
    c += dark * (_Deep.rgb - c) + _Edge.rgb * light;
    float lip = clamp(2.3 - depth * 167.0, 0.0, 1.0);     // the edge itself, which is visible if the road is above the camera
    return vec4(c + lip * (_Edge.rgb * 0.9 + 0.1 - c), 1.0);
}
