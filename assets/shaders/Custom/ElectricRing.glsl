// A flickering electric ring with sparks that fly outwards. Lengths are parts of the picture's width.
uniform vec4 _Color = vec4(0.18, 0.95, 0.88, 1.0);
uniform float _RingRadius = 0.35;
uniform float _GlowIntensity = 2.0;
uniform float _NoiseIntensity = 0.05;       // how much the ring is displaced
uniform float _BranchLength = 0.1;

vec4 Surface() {
    vec2 at = across - 0.5;
    float r = length(at), beat = floor(_Time.x * 16.0);
    vec2 way = at / max(r, 0.001);
    float leap = Noise(way * 3.5 + beat * 3.7) + 0.5 * Noise(way * 9.0 - beat * 5.1) - 0.75;
    float off = abs(r - _RingRadius - leap * _NoiseIntensity);

    float sector = floor((atan(at.y, at.x) / 6.2832 + 0.5) * 24.0), middle = (sector + 0.5) / 24.0 - 0.5;
    vec2 branch = vec2(cos(middle * 6.2832), sin(middle * 6.2832));
    float aside = abs(dot(at, vec2(-branch.y, branch.x)) + 0.01 * sin(r * 150.0 + beat)), reach = r - _RingRadius;
    float spark = step(0.82, Random(vec2(sector, beat))) * step(0.0, reach) * step(reach, _BranchLength) * (1.0 - smoothstep(0.003, 0.008, aside));

    float line = max(1.0 - smoothstep(0.006, 0.014, off), spark), glow = exp(-off * 45.0) * 0.35 * _GlowIntensity * (1.0 - smoothstep(0.42, 0.5, r));
    return vec4(mix(_Color.rgb, vec3(1.0), line * 0.7), clamp(line + glow, 0.0, 1.0) * _Color.a);
}
