// Lights that run along a frame. The frame's shape is that of the picture.
uniform vec4 _NeonColor = vec4(0.18, 0.95, 0.88, 1.0);
uniform vec4 _BaseColor = vec4(0.18, 0.95, 0.88, 0.45);
uniform float _BaseStrength = 0.5;
uniform float _CometSpeed = 1.4;          // radians a second
uniform float _CometCount = 1.0;
uniform float _CometWidth = 0.18;         // parts of the frame's length
uniform float _CometSoftness = 0.18;
uniform float _CometIntensity = 2.5;
uniform float _PulseSpeed = 2.0;
uniform float _PulseAmount = 0.25;
uniform float _GlowStrength = 1.0;

// The position along the frame, 0 to 1 from the lower left corner.
float WayAround() {
    vec2 size = _Area.zw, low = across * size, high = size - low;
    float nearest = min(min(low.x, low.y), min(high.x, high.y)), way;
    if (nearest == low.y) way = low.x;
    else if (nearest == high.x) way = size.x + low.y;
    else if (nearest == high.y) way = size.x + size.y + high.x;
    else way = 2.0 * size.x + size.y + high.y;
    return way / (2.0 * (size.x + size.y));
}

vec4 Surface() {
    float time = _Time.y, pulse = 1.0 + _PulseAmount * sin(time * _PulseSpeed);
    float behind = fract(time * _CometSpeed / 6.2832 - WayAround() * _CometCount) / max(_CometCount, 1.0);
    float comet = 1.0 - smoothstep(_CometWidth * (1.0 - _CometSoftness), _CometWidth, behind);
    comet *= 1.0 - behind / max(_CometWidth, 0.001);
    vec4 light = vec4(_BaseColor.rgb, _BaseColor.a * _BaseStrength * pulse);
    vec3 neon = _NeonColor.rgb * mix(1.0, _CometIntensity, comet * 0.5);
    neon += max(max(neon.r, max(neon.g, neon.b)) - 1.0, 0.0);   // the brightest part is white: it is seen on a line of its own colour
    light = mix(light, vec4(neon, _NeonColor.a), clamp(comet, 0.0, 1.0));
    return light * vec4(vec3(_GlowStrength), PictureAt(Place(uv)).a) * tint;
}
