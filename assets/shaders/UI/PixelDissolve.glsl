// Covers a picture with dark blocks, one after the other, each with a flash.
uniform sampler2D _NoiseTex;        // determines the order of the blocks; white: random
uniform vec4 _EdgeColor;
uniform float _Cutoff;              // part of the blocks that is visible, 0 to 1

vec4 Surface() {
    vec2 block = floor(across * vec2(24.0 * _Screen.x / _Screen.y, 24.0));
    float turn = 0.9 * texture(_NoiseTex, across).r * Random(block + 0.5), age = _Cutoff - turn;
    float edge = 1.0 - smoothstep(0.0, 0.1, age);
    return vec4(mix(vec3(0.01, 0.02, 0.05), _EdgeColor.rgb, edge), step(0.001, age));
}
