// The background of a world: sky and towers. The lower and the farther away something is, the more it fades into the colour of the
// air. That separates the layers, and keeps the background darker than the road.
// Each world has its own sky: data rain in the city, a ceiling with lamps in the vault, currents in the core.
// Phones spend more time here than in any other shader: check the cost of changes with `./bench --shaders`.
#pragma keywords _SKY_ON _VAULT_ON _CORE_ON
uniform vec4 _Horizon = vec4(0.10, 0.09, 0.24, 1.0);
uniform vec4 _Dark = vec4(0.016, 0.027, 0.051, 1.0);   // colour of the air at the top and bottom
uniform float _Fog = 0.012;         // how much the towers fade for each unit of depth
uniform float _Glow = 0.3;          // brightness of windows and signs
uniform float _Dull = 0.3;          // pixels count as windows or signs from this brightness on
uniform vec4 _Lamp = vec4(0.557, 0.357, 1.0, 1.0);   // replaces violet in the pictures
uniform vec4 _ScrollOffset;         // how far the sky has scrolled, in columns of the rain: x + z

// Each component reaches 1 where the air is completely dark at the top, at the bottom, and where mist no longer hides the towers.
// Towers are all mist below -0.13, so `lowest` in assets/backdrops/city.txt stops drawing them there: change both together.
vertex vec3 heights = (seen.y + vec3(0.05, 0.06, 0.13)) * vec3(2.8, -9.1, 9.1);
vertex float clear = exp(-_Fog * position.z);
vertex float flicker = _Time.x * 0.9 + uv.x * 90.0 + uv.y * 150.0;

vertex float passed = _ScrollOffset.x + _ScrollOffset.z;
vertex vec2 traces = vec2(seen.x * 11.0 + passed * 7.0, seen.y * 2.75);
vertex vec2 rain = vec2(seen.x * 190.0 + passed, seen.y * 95.0 + _Time.x * 1.5);

// smoothstep from 0 to 1
float Soft(float x) { x = clamp(x, 0.0, 1.0); return x * x * (3.0 - 2.0 * x); }

// Colour of the air: `dark` is 0 at the horizon. It depends on the height in widths of the screen, so it looks the same on every shape
// of screen.
vec3 Air(float dark) { return _Horizon.rgb + dark * (_Dark.rgb - _Horizon.rgb); }
vec3 Air() { return Air(sqrt(clamp(heights.x, 0.0, 1.0)) + Soft(heights.y)); }

#ifdef _SKY_ON
// A random number for a column, with a period of 1024 columns.
float Chance(float column) { column = fract(column * 0.2060546875); return fract(column * column * 379.0); }

// Rows of lamps on a ceiling, with beams of light below.
vec3 Vault() {
    float far = 0.34 / max(seen.y + 0.02, 0.01);
    vec2 off = abs(fract(vec2(seen.x * far + passed * 2.0, far * 0.7 + 0.04)) - 0.5);   // distance from the nearest lamp
    float lamp = clamp(off.x * -25.0 + 4.0, 0.0, 1.0) * clamp(off.y * -16.7 + 2.7, 0.0, 1.0);
    return (_Lamp.rgb * 1.5 + _Horizon.rgb) * (exp(-far * 0.16) * clamp(seen.y * 12.5 - 0.25, 0.0, 1.0) * (lamp * 0.2 + 0.08 * off.x * off.x));
}

// Broad vertical traces with pulses of current.
vec3 Core() {
    float bend = fract(traces.y), across = traces.x + clamp(bend * 4.0 - 2.0, 0.0, 1.0) + traces.y - bend;   // all traces bend at the same height
    float column = floor(across), chance = Chance(column), pulse = fract(traces.y * 0.48 - _Time.x * (0.1 + 0.1 * chance) + 57.0 * chance);
    float trace = clamp(3.0 - 25.0 * abs(across - column - 0.5), 0.0, 1.0) * step(0.45, Chance(column + 0.25));
    return (_Horizon.rgb * 2.3 + _Lamp.rgb) * (trace * (0.05 + 0.18 * pow(pulse, 12.0)) * clamp(seen.y * 4.3 + 0.13, 0.0, 1.0));
}

// Columns of short dashes that fall from the top.
vec3 Rain() {
    float column = floor(rain.x), chance = Chance(column), fallen = rain.y + chance * (_Time.x * 3.0 + 997.0);
    float drop = max(1.0 - fract(fallen / 70.0) * 5.0, 0.0);   // the lowest of its 14 dashes is the brightest
    float dash = step(0.35, fract(fallen)) * step(0.3, rain.x - column);
    return _Horizon.rgb * (dash * drop * drop * clamp(seen.y * 1.5, 0.0, 0.4));
}

vec4 Surface() {
    float grain = fract(52.98 * fract(dot(gl_FragCoord.xy, vec2(0.0671, 0.00584))));   // dithering, as dark gradients would show steps
#ifdef _VAULT_ON
    vec3 light = Air() + Vault();
#elif defined(_CORE_ON)
    vec3 light = Air() + Core();
#else
    vec3 light = Air(Soft(max(heights.x, heights.y))) + Rain();   // lit higher up than the towers, so that they stand out against it
#endif
    return vec4(light + grain * 0.005 - 0.0025, 1.0);
}
#else
#define MULTIPLIED
vec4 Surface() {
    vec4 c = texture(_MainTex, uv, Sharper);
    c.rgb *= tint.rgb;
    c.rgb += clamp((0.5 * c.b - c.g) * 20.0, 0.0, 1.0) * (_Lamp.rgb * c.b - c.rgb);
    float lamp = clamp((max(c.r, c.b) - _Dull) * 5.0, 0.0, 1.0) * _Glow * (0.75 + 0.25 * sin(flicker));   // windows flicker slowly
    float visible = clear * Soft(heights.z);
    return vec4(c.rgb * (visible + visible * lamp) + Air() * (c.a - c.a * visible), c.a) * tint.a;
}
#endif
