// An octagonal energy shield. It forms from the bottom up. Hits cause rings and a flash.
// Lengths are in world units, times in seconds.
uniform float _Age = 10.0;                  // time since the shield began to form
uniform float _HitCount;
uniform vec4 _HitPos0;
uniform float _HitTime0;             // time since the hit
uniform float _HitStrength0;
uniform vec4 _HitPos1;
uniform float _HitTime1;
uniform float _HitStrength1;
uniform vec4 _HitPos2;
uniform float _HitTime2;
uniform float _HitStrength2;
uniform vec4 _HitPos3;
uniform float _HitTime3;
uniform float _HitStrength3;

// ---- at rest ----
uniform vec4 _MainColor = vec4(0.25, 0.85, 1.0, 0.45);
uniform vec4 _RimColor = vec4(0.5, 1.0, 1.0, 1.0);
uniform float _RimPower = 2.2;              // the higher, the thinner the light at the edge
uniform float _FillHole;                    // 1: the middle is as bright as the edge
uniform float _PulseSpeed = 2.0;
uniform float _PulseStrength = 0.15;
uniform float _NoiseStrength = 0.25;        // strength of the clouds
uniform float _SparkleStrength = 0.6;       // strength of the glints
uniform float _DistortUV;                   // distortion of the edge
uniform float _DistortTexStrength;          // distortion of the clouds
uniform float _AdditiveGlow = 1.0;          // brightness of the light around the bubble
uniform float _BloomScale = 2.2;

// ---- rings from a hit ----
uniform vec4 _RingColor = vec4(0.9, 1.0, 1.0, 1.0);
uniform float _PropagationSpeed = 9.0;
uniform float _RiseTime = 0.07;
uniform float _RippleAmp = 1.6;
uniform float _RippleWidth = 10.0;          // the higher, the closer together are the waves of a ring
uniform float _RippleSpeed = 11.0;          // speed of the waves within a ring
uniform float _RippleHarmonics = 0.35;      // strength of the waves within a ring
uniform float _RippleSharpness = 1.2;
uniform float _EdgeSharpness = 3.0;         // how fast the light fades behind the first ring
uniform float _RippleDecay = 1.05;          // how fast a ring fades with time and distance
uniform float _OuterDecay = 0.8;
uniform float _CenterFadeRadius = 0.12;
uniform float _DirectionalBias;             // makes rings stronger to the right
uniform float _ChromaticFringe;

// ---- the flash of a hit ----
uniform float _FlashAmp = 1.3;
uniform float _FlashIntensity = 3.0;
uniform float _FlashSize = 0.5;
uniform float _FlashTimeDecay = 1.2;
uniform float _ImpactExpand = 0.32;         // growth of the whole bubble

const float FormingTime = 0.25;

float Octagon(vec2 p) { p = abs(p); return max(max(p.x, p.y), (p.x + p.y) * 0.7071); }

// x: rings, y: flash, z: growth
vec3 Hit(vec4 place, float age, float strength) {
    vec2 way = position.xy - place.xy;
    float d = length(way), behind = age * _PropagationSpeed - d;
    float wave = cos(behind * _RippleWidth * 0.5) + _RippleHarmonics * cos(behind * _RippleWidth - age * _RippleSpeed);
    float ring = pow(max(wave, 0.0), _RippleSharpness) * step(0.0, behind) * exp(-behind * _EdgeSharpness * 0.5);
    ring *= exp(-age * _RippleDecay * 2.0 - d * _OuterDecay * 0.4) * smoothstep(0.0, _RiseTime, age) * smoothstep(0.0, _CenterFadeRadius, d);
    float flash = exp(-age * _FlashTimeDecay * 6.0 - d * d / (_FlashSize * _FlashSize));
    return strength * vec3(ring * _RippleAmp * (1.0 + _DirectionalBias * sign(way.x)), flash * _FlashAmp * _FlashIntensity, _ImpactExpand * exp(-age * 9.0));
}

vec4 Surface() {
    vec3 hit = vec3(0.0);
    if (_HitCount > 0.5) hit += Hit(_HitPos0, _HitTime0, _HitStrength0);
    if (_HitCount > 1.5) hit += Hit(_HitPos1, _HitTime1, _HitStrength1);
    if (_HitCount > 2.5) hit += Hit(_HitPos2, _HitTime2, _HitStrength2);
    if (_HitCount > 3.5) hit += Hit(_HitPos3, _HitTime3, _HitStrength3);

    float clock = _Time.x, radius = 0.43 * _Area.z;
    vec2 at = (across - 0.5) * _Area.zw, shiver = vec2(Noise(at * 3.0 + clock * 3.0), Noise(at * 3.0 - clock * 3.0)) - 0.5;
    float r = Octagon(at + shiver * _DistortUV * 12.0) / (radius * (1.0 + 0.3 * min(hit.z, 0.5)));
    float inside = 1.0 - smoothstep(0.985, 1.0, r), outside = exp(-max(r - 1.0, 0.0) * 22.0) * (1.0 - inside) * smoothstep(1.16, 1.0, r);

    // At rest: edge, light that fades towards the middle, clouds and glints.
    float edge = smoothstep(0.925, 0.95, r) * inside, rim = mix(pow(min(r, 1.0), _RimPower * 2.0), 1.0, _FillHole) * inside;
    float clouds = 1.0 - _NoiseStrength * 2.0 * Noise(at * 2.2 + vec2(clock * 0.5, -clock) + shiver * _DistortTexStrength * 40.0);
    float glint = _SparkleStrength * step(0.985, Random(floor(at * 8.0) + floor(clock * 5.0))) * rim;
    float pulse = 1.0 + _PulseStrength * sin(clock * _PulseSpeed * 2.0);
    vec3 light = mix(_MainColor.rgb, _RimColor.rgb, edge);
    float cover = (edge * 0.95 + rim * clouds * _MainColor.a + 0.07 * inside + glint) * pulse + outside * 0.18 * _AdditiveGlow * _BloomScale;

    // Hit: rings and a flash.
    float rings = min(hit.x, 1.0) * inside, flash = min(hit.y, 1.5) * inside;
    light = mix(light, _RingColor.rgb * (1.0 + vec3(1.0, 0.0, -1.0) * _ChromaticFringe * 60.0 * sign(at.x)), clamp(rings + flash, 0.0, 1.0));
    cover += rings * 0.8 + flash;

    // Forming: visible up to a bright rising line.
    float height = at.y / radius * 0.5 + 0.5, closed = _Age / FormingTime * 1.2 - height;
    float seam = (1.0 - smoothstep(0.0, 0.14, abs(closed))) * inside * step(_Age, FormingTime * 1.5);
    return vec4(mix(light, vec3(1.0), seam), (cover * smoothstep(-0.02, 0.05, closed) + seam) * tint.a);
}
