// Hides a picture behind cells with changing dots, which disappear one after the other.
uniform float _Intensity;                   // part of the cells that is visible, 0 to 1
uniform float _Alpha = 1.0;
uniform vec4 _Color = vec4(0.18, 0.95, 0.88, 1.0);
uniform vec4 _Ground = vec4(0.02, 0.04, 0.08, 1.0);
uniform float _CellSize = 36.0;             // units

vec4 Surface() {
    vec2 at = across * _Area.zw / _CellSize, cell = floor(at), dot = floor(fract(at) * 5.0);
    float turn = 0.02 + 0.96 * mix(Random(cell + 0.5), 1.0 - cell.y * _CellSize / _Area.w, 0.35), left = _Intensity - turn;
    float beat = floor(_Time.y * (4.0 + 8.0 * Random(cell + 7.5)));
    float lit = step(0.5, Random(cell * 5.0 + dot + beat)) * step(max(dot.x, dot.y), 3.5) * step(0.5, min(dot.x, dot.y));
    float leaving = 1.0 - smoothstep(0.0, 0.12, left);
    vec3 light = mix(_Ground.rgb, _Color.rgb, max(lit * (0.2 + 0.5 * Random(cell + 3.5)), 0.8 * leaving));
    return vec4(light, step(0.0001, left) * _Alpha * PictureAt(Place(uv)).a) * vec4(1.0, 1.0, 1.0, tint.a);
}
