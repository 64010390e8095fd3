// A laser beam along a line: a core, a glow, and moving bright knots. While it charges, it is a thin broken line.
uniform vec4 _Color = vec4(1.0, 0.18, 0.37, 1.0);
uniform vec4 _CoreColor = vec4(1.0);
uniform float _Intensity = 2.0;
uniform float _Charge = 1.0;        // below 1: the beam is still charging
uniform float _Length = 1.0;        // length of the line, as a multiple of its width

vec4 Surface() {
    float off = abs(across.y * 2.0 - 1.0), along = across.x * _Length;
    float ends = smoothstep(0.0, 0.03, along) * smoothstep(0.0, 0.1, _Length - along);
    if (_Charge < 1.0) {
        float dash = step(0.45, fract(along * 3.0 - _Time.x * 5.0));
        float width = 0.03 + 0.05 * _Charge;
        return vec4(mix(_Color.rgb, _CoreColor.rgb, 0.4 * _Charge), dash * (1.0 - smoothstep(width, width + 0.05, off)) * (0.35 + 0.65 * _Charge) * ends);
    }
    float knots = Noise(vec2(along * 5.0 - _Time.x * 42.0, 3.0)), flicker = 0.88 + 0.12 * sin(_Time.x * 70.0);
    float core = 1.0 - smoothstep(0.06, 0.13 + 0.07 * knots, off);
    float glow = (1.0 - off) * exp(-off * off * 9.0) * (0.7 + 0.3 * knots) * flicker;
    vec3 light = mix(_Color.rgb * glow * _Intensity, _CoreColor.rgb * flicker, core);
    return vec4(light, ends * clamp(core + glow * _Intensity, 0.0, 1.0));
}
