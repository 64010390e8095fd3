// Darkness closes from both sides. Two narrow strips run ahead of it: first one of _Color, shifted to magenta, then a cyan one.
uniform float _Intensity;
uniform vec4 _Color;
uniform float _Alpha = 1.0;

vec4 Surface() {
    float way = 0.5 - abs(across.x - 0.5) - 0.04 * Random(vec2(floor(across.y * 30.0), 5.0));
    float reach = _Intensity * 0.64;
    vec3 curtains = step(vec3(way), vec3(reach, reach - 0.05, reach - 0.1));
    vec3 light = mix(_Color.rgb * vec3(1.0, 0.25, 0.9) * curtains.x, vec3(0.18, 0.95, 0.88), curtains.y * (1.0 - curtains.z));
    return vec4(mix(light, vec3(0.01, 0.02, 0.05), curtains.z), curtains.x * _Alpha);
}
