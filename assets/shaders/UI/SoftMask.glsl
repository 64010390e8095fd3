// Fades a picture out towards the edges of a mask.
uniform sampler2D _MaskTex;                         // its opacity is used; white: the whole rectangle
uniform float _Softness = 0.05;                     // in parts of the mask
uniform vec4 _MaskRect = vec4(0.0, 0.0, 1.0, 1.0);  // two corners, in parts of the picture

vec4 Surface() {
    vec2 at = (across - _MaskRect.xy) / (_MaskRect.zw - _MaskRect.xy), edge = min(at, 1.0 - at);
    float soft = clamp(min(edge.x, edge.y) / max(_Softness, 0.0001), 0.0, 1.0);
    return Picture(uv) * tint * vec4(1.0, 1.0, 1.0, soft * texture(_MaskTex, vec2(at.x, 1.0 - at.y)).a);
}
