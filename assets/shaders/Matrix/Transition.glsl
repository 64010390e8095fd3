// A scene transition: the old picture disappears in blocks and reveals the next one.
uniform sampler2D _OldTex;
uniform float _Progress;            // 0 to 1: progress of the transition to the loading screen
uniform float _Reveal;              // 0 to 1: progress of the transition to the new scene
uniform float _Phase;               // 1: the transition to the new scene, else the one to the loading screen
uniform float _Variant;
uniform float _TimeParam;           // seconds
uniform float _Soft;                // 1: the picture fades, without blocks
const float Rows = 24.0;            // rows of blocks on the screen
const float Life = 0.3;             // duration of a block's animation, as a part of the whole time
const float Flickers = 15.0;        // a second
const float Start = 0.1;            // no block disappears earlier, as the scene behind isn't ready

// The time at which a block starts to disappear, 0 to 1. `at` is its position on the screen.
float Turn(vec2 block, vec2 at) {
    float chance = Random(block + 0.5);
    if (_Variant < 0.5) return 0.5 * (1.0 - at.y) + 0.4 * Random(vec2(block.x, 3.0)) + 0.1 * chance;
    if (_Variant < 1.5) return clamp(0.8 * (Noise(block * 0.16) * 1.5 - 0.25) + 0.2 * chance, 0.0, 1.0);
    if (_Variant < 2.5) return 0.55 * Random(vec2(floor(block.y / 2.0), 9.0)) + 0.4 * at.x + 0.05 * chance;
    return 0.7 * at.x + 0.2 * Noise(vec2(block.y * 0.3, 1.0)) + 0.1 * chance;
}

vec4 Surface() {
    vec3 old = texture(_OldTex, vec2(across.x, 1.0 - across.y)).rgb;
    float gone = _Phase > 0.5 ? _Reveal : _Progress;
    if (_Soft > 0.5) return vec4(old, 1.0 - smoothstep(0.25, 1.0, gone));
    vec2 blocks = vec2(Rows * _Screen.x / _Screen.y, Rows), place = across * blocks, block = floor(place);
    float turn = Start + (1.0 - Start - Life) * Turn(block, (block + 0.5) / blocks);
    float age = (gone - turn) / Life;
    if (age >= 1.0) return vec4(0.0);
    if (age <= 0.0) return vec4(old, 1.0);

    // A block flashes, flickers, turns cyan and shrinks.
    float flicker = Random(block + 7.0 + mod(floor(_TimeParam * Flickers), 31.0));
    vec2 off = abs(fract(place) - 0.5) * 2.0;
    float size = 1.0 - age * age;
    vec3 light = mix(vec3(0.92, 0.99, 1.0), vec3(0.18, 0.95, 0.88), smoothstep(0.0, 0.35, age)) * mix(1.0, 0.35, age);
    return vec4(mix(old, light, smoothstep(0.0, 0.2, age) * (0.35 + 0.65 * flicker)), step(max(off.x, off.y), size));
}
