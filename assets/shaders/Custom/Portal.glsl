// A portal: a spiral of light that flows inwards or outwards.
uniform float _Flow = 1.0;          // 1: inwards, -1: outwards
uniform float _Twist = 2.2;         // radians from the rim to the centre
uniform vec4 _Deep = vec4(0.016, 0.027, 0.051, 1.0);

vec4 Surface() {
    vec2 at = across * 2.0 - 1.0;
    float far = length(at), turn = atan(at.y, at.x), depth = 0.5 / (far + 0.12);
    float way = depth * 1.6 + _Flow * _Time.x * 1.5;
    float arms = 0.5 + 0.5 * sin(turn * 3.0 + depth * _Twist - _Flow * _Time.x * 4.0);
    float rings = smoothstep(0.55, 0.95, 0.5 + 0.5 * sin(way * 6.2832));
    float rim = smoothstep(0.3, 1.0, far);
    float light = rim * (0.25 + 0.55 * arms * arms) + 0.5 * rings * smoothstep(0.12, 0.5, far);
    float heart = exp(-far * far * 22.0) * (0.75 + 0.25 * sin(_Time.x * 9.0));   // the bright centre
    vec3 c = mix(_Deep.rgb, tint.rgb, min(1.0, light)) + vec3(heart) + 0.35 * tint.rgb * rim * rim;
    return vec4(c, tint.a * (1.0 - smoothstep(0.94, 1.0, far)));
}
