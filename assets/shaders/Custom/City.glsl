// The air of a world and what stands in it. The farther down and the farther away something is, the more it turns into air,
// so that layers part from each other and nothing behind the playing field is as strong as what is on it.
// Each world has its own sky: the city's rain of data, the vault's ceiling, the core's currents.
#pragma keywords _SKY_ON _VAULT_ON _CORE_ON
uniform vec4 _Zenith = vec4(0.016, 0.027, 0.051, 1.0);
uniform vec4 _Horizon = vec4(0.10, 0.09, 0.24, 1.0);
uniform vec4 _Abyss = vec4(0.016, 0.027, 0.051, 1.0);
uniform float _Fog = 0.012;         // per unit of depth
uniform float _Glow = 0.3;          // of windows and signs
uniform float _Dull = 0.3;          // what isn't brighter than this is none of them
uniform vec4 _Lamp = vec4(0.557, 0.357, 1.0, 1.0);   // what is violet in the pictures has this colour
uniform vec4 _ScrollOffset;         // of the sky, in columns of its rain: x, and what x dropped in z

// By the height over the middle of the view, in widths of the screen: the same on every shape of screen.
vec3 Air(float height) {
    vec3 c = mix(_Horizon.rgb, _Zenith.rgb, sqrt(clamp((height + 0.05) / 0.36, 0.0, 1.0)));
    return mix(c, _Abyss.rgb, smoothstep(-0.06, -0.17, height));
}

// Lamps in rows under a ceiling, and their light in the cold air below them.
vec3 Vault(float height, float way) {
    float far = 0.34 / max(height + 0.02, 0.01), side = (gl_FragCoord.x / _Screen.x - 0.5) * far + way * 2.0;
    vec2 field = vec2(fract(side), fract(far * 0.7));
    float lamp = smoothstep(0.34, 0.38, field.x) * smoothstep(0.66, 0.62, field.x) * smoothstep(0.3, 0.36, field.y) * smoothstep(0.62, 0.56, field.y);
    float beam = abs(fract(side) - 0.5) * 2.0;
    vec3 light = mix(_Lamp.rgb, _Horizon.rgb, 0.4);
    return light * exp(-far * 0.16) * smoothstep(0.02, 0.1, height) * (lamp * 0.5 + 0.05 * beam * beam);
}

// Currents run up and along broad traces.
vec3 Core(float height, float way) {
    vec2 at = vec2(gl_FragCoord.x / _Screen.x + way * 0.6, height) * 11.0;
    at.x += clamp(fract(at.y * 0.25) * 4.0 - 2.0, 0.0, 1.0) + floor(at.y * 0.25);   // each trace steps aside at the same height
    float column = floor(at.x), line = abs(fract(at.x) - 0.5), pulse = fract(at.y * 0.12 - _Time.x * (0.1 + 0.1 * Random(vec2(column, 3.0))) + Random(vec2(column, 5.0)));
    float trace = smoothstep(0.12, 0.08, line) * step(0.45, Random(vec2(column, 1.0)));
    return mix(_Horizon.rgb, _Lamp.rgb, 0.3) * trace * (0.16 + 0.6 * pow(pulse, 12.0)) * smoothstep(-0.03, 0.2, height);
}

vec4 Surface() {
    float height = (gl_FragCoord.y - 0.5 * _Screen.y) / _Screen.x;
    vec3 air = Air(height);
#ifdef _SKY_ON
    float passed = _ScrollOffset.x + _ScrollOffset.z;
#ifdef _VAULT_ON
    air += Vault(height, passed);
#elif defined(_CORE_ON)
    air += Core(height, passed);
#else
    // Data rains from the top, in columns of short dashes.
    vec2 at = vec2(gl_FragCoord.x / _Screen.x, height) * 190.0 + vec2(passed, 0.0);
    float column = mod(floor(at.x), 1024.0), speed = 1.5 + 3.0 * Random(vec2(column, 1.0));
    float way = at.y * 0.5 + _Time.x * speed + 40.0 * Random(vec2(column, 2.0)), drop = fract(way / 14.0);
    float dash = step(0.35, fract(way)) * step(0.3, fract(at.x)) * step(0.8, Random(vec2(column, floor(way / 14.0))));
    air += _Horizon.rgb * dash * (1.0 - drop) * (1.0 - drop) * 0.4 * smoothstep(-0.02, 0.25, height);
#endif
    air += (Random(gl_FragCoord.xy) - 0.5) / 200.0;       // a dark gradient shows no steps
    return vec4(air, 1.0);
#else
    vec4 c = texture(_MainTex, uv, Sharper);
    c.rgb = c.rgb / max(c.a, 0.004) * tint.rgb;
    c.rgb = mix(c.rgb, _Lamp.rgb * c.b, smoothstep(0.5, 0.6, (c.b - c.g) / max(c.b, 0.004)));
    float lamp = smoothstep(_Dull, _Dull + 0.2, max(c.r, c.b));
    if (lamp > 0.0) lamp *= _Glow * (0.75 + 0.25 * sin(_Time.x * 0.9 + Noise(uv * 70.0) * 50.0));   // windows come and go
    float fog = 1.0 - exp(-_Fog * position.z) * smoothstep(-0.13, -0.02, height);
    return vec4(mix(c.rgb, air, fog) + c.rgb * lamp * (1.0 - fog), c.a * tint.a);
#endif
}
