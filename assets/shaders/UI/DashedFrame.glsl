// A frame whose sides are dashed. Its corners stay whole.
uniform float _Corner = 32.0;             // the corners' size, in units of the object, like the next value
uniform float _Dash = 30.0;               // about the length of a dash and a gap: every side has a whole number of them
uniform float _Drawn = 0.55;              // the part of that which the dash takes
uniform float _Strength = 2.0;            // thin lines would be lost in dashes

vec4 Surface() {
    vec2 size = _Area.zw, edge = min(across, 1.0 - across) * size;
    vec2 side = edge.x < edge.y ? vec2(across.y, size.y) : vec2(across.x, size.x);
    float length = side.y - 2.0 * _Corner, way = (side.x * side.y - _Corner) / length * floor(length / _Dash + 0.5);
    float toDash = abs(fract(way) - 0.5) * 2.0, soft = fwidth(way) * 2.0;
    float drawn = max(edge.x, edge.y) < _Corner ? 1.0 : 1.0 - smoothstep(_Drawn - soft, _Drawn + soft, toDash);
    vec4 picture = PictureAt(Place(uv)) * tint;
    return vec4(picture.rgb, min(picture.a * _Strength, tint.a) * drawn);
}
