// A hologram: moving scan lines, flicker, and sometimes a stripe that is displaced.
uniform vec4 _HologramColor = vec4(0.2, 0.9, 1.0, 1.0);
uniform float _HologramIntensity = 1.0;
uniform float _HologramBlend = 0.3;         // 1: the picture has only the hologram's colour
uniform float _ScanlineSpeed = 2.0;         // lines a second
uniform float _ScanlineCount = 100.0;
uniform float _ScanlineIntensity = 0.3;
uniform float _FlickerSpeed = 8.0;
uniform float _FlickerIntensity = 0.1;
uniform float _EdgeGlow = 1.5;
uniform float _EdgeThreshold = 0.1;         // opacity from which soft edges glow
uniform float _GlitchIntensity = 0.1;
uniform float _GlitchSpeed = 3.0;

vec4 Surface() {
    vec2 place = Place(uv);
    float beat = floor(_Time.y * _GlitchSpeed * 4.0), stripe = floor(place.y * 9.0);
    place.x += step(1.0 - _GlitchIntensity, Random(vec2(beat, stripe))) * (Random(vec2(stripe, beat)) - 0.5) * 0.35;
    vec4 c = PictureAt(place) * tint;
    float inside = step(0.0, place.x) * step(place.x, 1.0);

    float line = 0.5 + 0.5 * sin((place.y * _ScanlineCount + _Time.y * _ScanlineSpeed) * 6.2832);
    float flicker = 1.0 - _FlickerIntensity * Noise(vec2(_Time.y * _FlickerSpeed, 0.0)) * 2.0;
    float edge = smoothstep(_EdgeThreshold, 0.5, c.a) * (1.0 - smoothstep(0.5, 1.0, c.a));
    vec3 light = mix(c.rgb, _HologramColor.rgb * (0.4 + 0.6 * dot(c.rgb, vec3(0.333))), _HologramBlend) + _HologramColor.rgb * edge * _EdgeGlow;
    return vec4(light, c.a * inside * _HologramIntensity * flicker * (1.0 - _ScanlineIntensity * line));
}
