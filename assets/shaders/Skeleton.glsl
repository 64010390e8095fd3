// For skeletons: separate tints for light (_Color) and dark (_Black) parts, and a dissolve effect.
#pragma keywords _DISSOLVE_ON _DISSOLVE_DIRECTIONAL
uniform vec4 _Black = vec4(0.0, 0.0, 0.0, 1.0);

uniform float _DissolveAmount = 0.0;        // 0: all there, 1: gone
uniform vec4 _DissolveOrigin = vec4(0.0);   // world position to which the pattern is fixed
uniform float _DissolveScale = 1.0;
uniform float _EdgeWidth = 0.0;
uniform vec4 _EdgeColor = vec4(1.0, 0.5, 0.0, 1.0);
uniform float _EdgeEmission = 1.0;
uniform vec4 _DissolveDirection = vec4(0.0, 1.0, 0.0, 0.0);
uniform float _DirectionalBias = 0.5;

vec4 Surface() {
    vec4 c = Picture(uv);
    c = vec4(c.rgb * tint.rgb + (1.0 - c.rgb) * _Black.rgb, c.a * tint.a);
#ifdef _DISSOLVE_ON
    vec2 place = position.xy - _DissolveOrigin.xy;
    float grain = Noise(place * 9.0 * _DissolveScale) * 0.7 + Noise(place * 23.0 * _DissolveScale) * 0.3;
#ifdef _DISSOLVE_DIRECTIONAL
    vec2 fromMiddle = place - vec2(0.0, 0.9);                 // figures stand on their origin
    float along = clamp(dot(fromMiddle, normalize(_DissolveDirection.xy + vec2(0.0, 0.0001))) * 0.5 + 0.5, 0.0, 1.0);
    grain = mix(grain, along, _DirectionalBias);
#endif
    float left = grain * 0.998 + 0.001 - _DissolveAmount;
    if (left < 0.0) return vec4(0.0);
    if (left < _EdgeWidth) c.rgb = mix(_EdgeColor.rgb * _EdgeEmission, c.rgb, left / _EdgeWidth * 0.5);
#endif
    return c;
}
